import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { chatFileDownload, type ChatFileDownloadProgress } from './chatFileDownload';
import { downloadedPart } from './downloadedPart';

const stay = () => undefined;

/** Shows the progress of downloads that have no card, until they end. Mounted once. */
export function ChatFileDownloadOverlay() {
  const download = useStore(chatFileDownload);
  return (
    <Dialog visible={download !== null} isLocked onClose={stay}>
      {download && <Progress {...download} />}
    </Dialog>
  );
}

function Progress({ name, receivedBytes, totalBytes }: ChatFileDownloadProgress) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const part = downloadedPart(receivedBytes, totalBytes);
  return (
    <>
      <Text role="heading" style={common.titleMd}>
        {t('chat.fileDownloadTitle')}
      </Text>
      {name !== '' && (
        <Text numberOfLines={2} style={common.bodyText}>
          {name}
        </Text>
      )}
      {part ? (
        <View
          role="progressbar"
          aria-label={t('chatFile.progress')}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={part.percent}
          style={styles.progress}
        >
          <View style={[styles.track, { backgroundColor: v9.bgField }]}>
            <View
              style={[styles.bar, { width: `${part.percent}%`, backgroundColor: v9.brandDeep }]}
            />
          </View>
          <Text style={common.subText}>{part.text}</Text>
        </View>
      ) : (
        <View style={styles.waiting}>
          <ActivityIndicator size="small" color={v9.brandDeep} />
          <Text style={common.subText}>{t('chat.fileDownloading')}</Text>
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  progress: { gap: 8 },
  track: { height: 6, borderRadius: 3, overflow: 'hidden' },
  bar: { height: 6 },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
