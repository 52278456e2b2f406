import { StyleSheet, Text, View } from 'react-native';
import {
  expandLiveKitCallOverlay,
  hangupLiveKitCall,
  LIVEKIT_CALL_BANNER_HEIGHT,
  type LiveKitCallTarget,
} from '@/calls/callOverlay';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAppTheme } from '@/foundation/theme/theme';
import { radius, shadow, typography } from '@/foundation/theme/tokens';
import { callColors } from './callColors';
import { useElapsed } from './useElapsed';

interface MiniCallWindowProps {
  peerLabel: string;
  avatar?: string;
  mode: LiveKitCallTarget['mode'];
  connectedAt: number | null;
}

/** The bar that leads back to a minimised call, above all pages. */
export function MiniCallWindow({ peerLabel, avatar, mode, connectedAt }: MiniCallWindowProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { top } = useAppSafeAreaInsets();
  const waiting = t(mode === 'incoming' ? 'livekitCall.incoming' : 'livekitCall.calling');
  const time = useElapsed(connectedAt) || waiting;
  return (
    <View style={[styles.bar, { top }]}>
      <Tappable onPress={expandLiveKitCallOverlay} style={styles.back}>
        <SystemImAvatar uri={avatar} name={peerLabel} size={32} />
        <View style={styles.texts}>
          <Text {...SNUG_TEXT} style={styles.title}>
            {t('livekitCall.tapToReturn')}
          </Text>
          <Text {...SNUG_TEXT} style={styles.below}>
            {`${peerLabel} · ${time}`}
          </Text>
        </View>
      </Tappable>
      <Tappable
        aria-label={t('livekitCall.end')}
        onPress={hangupLiveKitCall}
        style={[styles.end, { backgroundColor: v9.dangerSolid }]}
      >
        <Icon name="call" size={18} color={callColors.text} style={styles.rotated} />
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    height: LIVEKIT_CALL_BANNER_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 12,
    borderBottomLeftRadius: radius.lg,
    borderBottomRightRadius: radius.lg,
    backgroundColor: callColors.accept,
    boxShadow: shadow.low,
  },
  back: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1 },
  title: { color: callColors.text, ...typography.base, fontWeight: '600' },
  below: { color: callColors.text, ...typography.caption, fontVariant: ['tabular-nums'] },
  end: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  rotated: { transform: [{ rotate: '135deg' }] },
});
