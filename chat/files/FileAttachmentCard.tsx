import { ActivityIndicator, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { getChatFileTransferKey, type ChatFilePayload } from './chatFilePayload';
import { getAttachmentExtension } from './fileNames';
import { formatAttachmentSize } from './fileSize';
import { chatFileTransfers } from './fileTransfers';
import { transferProgress } from './transferProgress';

interface FileAttachmentCardProps {
  name: string;
  /** Bytes, or a size that is written out already. */
  size?: number | string;
  /** From 0 to 1: how much of it has gone out. */
  sent?: number;
  /** Shows how far its download is. */
  transferPayload?: ChatFilePayload;
}

/** A file in a chat: its kind, name and size. */
export function FileAttachmentCard({
  name,
  size,
  sent = 1,
  transferPayload,
}: FileAttachmentCardProps) {
  const { width } = useWindowDimensions();
  const { v9 } = useAppTheme().theme;
  const sizeText = [sent < 1 && `${Math.round(sent * 100)}%`, formatAttachmentSize(size)]
    .filter(Boolean)
    .join(' · ');
  return (
    <View
      style={[
        styles.card,
        {
          width: Math.max(100, Math.min(300, width - 100)),
          backgroundColor: v9.bgCard,
          borderColor: v9.dividerSoft,
        },
      ]}
    >
      <View style={styles.row}>
        <FileIcon name={name} />
        <View style={styles.texts}>
          <Text numberOfLines={2} style={[styles.name, { color: v9.textTitle }]}>
            {name}
          </Text>
          {sizeText !== '' && <Text style={[styles.size, { color: v9.textSub }]}>{sizeText}</Text>}
        </View>
      </View>
      {transferPayload && <FileTransferProgress file={transferPayload} />}
    </View>
  );
}

const COLOURS: Record<string, string> = {
  apk: '#2DBB47',
  pdf: '#EE5656',
  ...Object.fromEntries(['xls', 'xlsx', 'csv'].map((ending) => [ending, '#2BA675'])),
  ...Object.fromEntries(['zip', 'rar', '7z', 'gz'].map((ending) => [ending, '#E6A23C'])),
};

function FileIcon({ name }: { name: string }) {
  const ending = getAttachmentExtension(name);
  const colour = COLOURS[ending] ?? '#4B8DE8';
  return (
    <View aria-hidden style={styles.icon}>
      <Svg width={30} height={36} style={StyleSheet.absoluteFill}>
        <Path d="M3 0h17l10 10v23a3 3 0 0 1-3 3H3a3 3 0 0 1-3-3V3a3 3 0 0 1 3-3z" fill={colour} />
        <Path d="M20 0l10 10h-7a3 3 0 0 1-3-3z" fill="#000000" fillOpacity={0.14} />
      </Svg>
      {ending === 'apk' ? (
        <Icon name="logo-android" size={15} color={fixedColors.white} />
      ) : (
        <Text style={styles.label}>{ending.slice(0, 4).toUpperCase() || 'FILE'}</Text>
      )}
    </View>
  );
}

function FileTransferProgress({ file }: { file: ChatFilePayload }) {
  const key = getChatFileTransferKey(file);
  const transfer = useStore(chatFileTransfers, (all) => all.get(key));
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  if (!transfer) return null;
  const { percent, text } = transferProgress(transfer, t);
  return (
    <View
      role="progressbar"
      aria-label={t('chatFile.progress')}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      aria-valuetext={text}
      style={styles.progress}
    >
      <View style={[styles.track, { backgroundColor: v9.bgField }]}>
        <View
          style={[styles.bar, { width: `${percent ?? 0}%`, backgroundColor: colors.tabActiveText }]}
        />
      </View>
      <View style={styles.state}>
        {transfer.status === 'downloading' && percent === undefined && (
          <ActivityIndicator size={12} color={v9.textSub} />
        )}
        <Text style={[styles.size, { color: v9.textSub }]}>{text}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    maxWidth: '100%',
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
    padding: 12,
    gap: 10,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  icon: {
    width: 30,
    height: 36,
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingBottom: 5,
  },
  label: { color: fixedColors.white, fontSize: 9, lineHeight: 11, fontWeight: '700' },
  texts: { flex: 1, gap: 2 },
  name: { ...typography.body, lineHeight: 20 },
  size: { ...typography.caption },
  progress: { gap: 6 },
  track: { height: 3, borderRadius: 2, overflow: 'hidden' },
  bar: { height: 3 },
  state: { flexDirection: 'row', alignItems: 'center', gap: 6 },
});
