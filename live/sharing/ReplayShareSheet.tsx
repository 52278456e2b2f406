import { StyleSheet, Text, View } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Tappable } from '@/foundation/ui/Tappable';

export type ReplayShareChannel = 'friend' | 'square';

interface ReplayShareSheetProps {
  visible: boolean;
  onClose(): void;
  onShareChannel(channel: ReplayShareChannel): void;
  /** With it the link can be copied too. */
  onCopyLink?(): void;
}

const CHANNELS: readonly [ReplayShareChannel, PlainTextKey, IconName][] = [
  ['friend', 'live.replay.shareFriend', 'people-outline'],
  ['square', 'live.replay.shareSquare', 'grid-outline'],
];

/** The ways to share a live or a replay. */
export function ReplayShareSheet(props: ReplayShareSheetProps) {
  const { visible, onClose, onShareChannel, onCopyLink } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  return (
    <Sheet visible={visible} onClose={onClose} title={t('live.replay.shareTo')}>
      <View style={styles.channels}>
        {CHANNELS.map(([channel, label, icon]) => (
          <Tappable key={channel} onPress={() => onShareChannel(channel)} style={styles.channel}>
            <View style={[styles.tile, { backgroundColor: v9.iconTileBg }]}>
              <Icon name={icon} size={22} color={v9.brandDeep} />
            </View>
            <Text style={[common.subText, { color: v9.textTitle }]}>{t(label)}</Text>
          </Tappable>
        ))}
      </View>
      {onCopyLink && (
        <Tappable feedback="highlight" onPress={onCopyLink} style={styles.link}>
          <View style={[styles.tile, { backgroundColor: v9.iconTileBg }]}>
            <Icon name="link-outline" size={20} color={v9.brandDeep} />
          </View>
          <View style={styles.texts}>
            <Text style={common.rowTitleMedium}>{t('live.replay.copyLink')}</Text>
            <Text style={common.subText}>{t('live.replay.copyLinkHint')}</Text>
          </View>
        </Tappable>
      )}
      <Button kind="outline" block label={t('live.moderation.cancel')} onPress={onClose} />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  channels: { flexDirection: 'row', justifyContent: 'space-evenly', paddingVertical: 12 },
  channel: { minWidth: 88, alignItems: 'center', gap: 6 },
  tile: { width: 48, height: 48, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  link: { minHeight: 64, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
});
