import { StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { formatShortDate } from './replay';
import type { ShownReplay } from './shownReplay';

interface ReplayNoticeProps {
  replay: ShownReplay;
  onReload(): void;
}

const NOTICES: Partial<Record<ShownReplay['status'], [PlainTextKey, PlainTextKey]>> = {
  unavailable: ['live.replay.unavailableNoticeTitle', 'live.replay.deadUnavailableDesc'],
  failed: ['live.replay.failedNoticeTitle', 'live.replay.deadFailedDesc'],
  removed: ['live.replay.removedNoticeTitle', 'live.replay.removedNoticeDesc'],
};

/** The reason why a replay can't be played, and what to do about it. */
export function ReplayNotice({ replay, onReload }: ReplayNoticeProps) {
  const t = useTexts();
  const zone = useStore(timeZone);
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const { status, expireAt, removedReason, isDeleted } = replay;
  // The player has said all there is to say.
  if (isDeleted) return null;
  const notice = NOTICES[status];
  if (!notice) {
    const date = formatShortDate(expireAt, zone) ?? t('live.replay.expireDateFallback');
    return (
      <View style={styles.quiet}>
        <Text style={[common.subText, styles.centred]}>
          {status === 'expired'
            ? t('live.replay.expiredNote', { date })
            : t('live.replay.processingNote')}
        </Text>
        {status === 'processing' && (
          <Button kind="tonal" label={t('live.replay.refreshStatus')} onPress={onReload} />
        )}
      </View>
    );
  }
  const [title, why] = notice;
  return (
    <>
      <View style={[styles.box, { backgroundColor: v9.bgCard, borderColor: v9.dangerBorder }]}>
        <Icon name="information-circle-outline" size={20} color={v9.dangerText} />
        <View style={styles.texts}>
          <Text role="heading" style={[common.fieldLabel, { color: v9.dangerText }]}>
            {t(title)}
          </Text>
          <Text style={common.subText}>{(status === 'removed' && removedReason) || t(why)}</Text>
        </View>
      </View>
      {status === 'unavailable' && (
        <Button kind="tonal" label={t('live.replay.retry')} onPress={onReload} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  quiet: { alignItems: 'center', gap: 12, paddingVertical: 12 },
  centred: { textAlign: 'center' },
  box: { flexDirection: 'row', gap: 10, padding: 14, borderRadius: 16, borderWidth: 1 },
  texts: { flex: 1, gap: 2 },
});
