import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useChatUIColors } from '@/chat/core/chatColors';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { formatElapsed } from '@/foundation/time/timeFormat';
import type { VoiceRecordSession } from './voiceRecordSession';

export const CANCEL = { width: 144, height: 52 };
const HINT = 22;
const GAP = 14;
const DOCK = 124;

/** Where the control begins on which lifting the finger sends nothing. */
export const cancelTop = (windowHeight: number, bottom: number): number =>
  Math.max(0, windowHeight - bottom - DOCK - GAP - HINT - GAP - CANCEL.height);

/** Shows the level and length of the recording, and where to move the finger to cancel. */
export function RecordingOverlay({ talk }: { talk: VoiceRecordSession }) {
  const t = useTexts();
  const colors = useChatUIColors();
  const { v9 } = useAppTheme().theme;
  const { height } = useWindowDimensions();
  const { bottom } = useAppSafeAreaInsets();
  const hold = useStore(talk.hold);
  const levels = useStore(talk.levels);
  const isCancelling = 'intent' in hold && hold.intent === 'cancel';
  const position = hold.phase === 'recording' ? hold.position : 0;
  const top = cancelTop(height, bottom);
  const color = colors.popoverText;
  const ground = { backgroundColor: isCancelling ? v9.danger : colors.popover };
  return (
    <View style={[styles.dim, { backgroundColor: v9.mask }]}>
      <View style={[styles.bubble, ground]}>
        <View style={styles.levels}>
          {levels.map((level, at) => (
            <View
              key={at}
              style={[
                styles.level,
                {
                  height: 4 + Math.round(20 * level),
                  opacity: 0.55 + 0.45 * level,
                  backgroundColor: color,
                },
              ]}
            />
          ))}
        </View>
        {/* A screen reader would speak the time into the recording. */}
        <Text aria-live={isCancelling ? 'polite' : 'off'} style={[styles.title, { color }]}>
          {isCancelling ? t('voice.releaseToCancel') : formatElapsed(position / 1000)}
        </Text>
      </View>
      <View style={[styles.cancel, ground, { top }]}>
        <Icon name="close" size={24} color={color} />
      </View>
      <View
        style={[styles.hint, { top: top + CANCEL.height + GAP, backgroundColor: colors.popover }]}
      >
        <Text style={[styles.hintText, { color }]}>
          {t(isCancelling ? 'voice.releaseToCancel' : 'voice.releaseToSend')}
        </Text>
      </View>
      <View
        style={[
          styles.dock,
          { height: DOCK + bottom, paddingBottom: bottom, backgroundColor: colors.popover },
        ]}
      >
        <Icon name="mic" size={32} color={color} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  dim: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
  },
  bubble: {
    minWidth: 220,
    alignItems: 'center',
    gap: 10,
    paddingVertical: 18,
    paddingHorizontal: 24,
    borderRadius: 20,
  },
  levels: { height: 24, flexDirection: 'row', alignItems: 'center', gap: 3 },
  level: { width: 4, borderRadius: 2 },
  title: { ...typography.large, fontWeight: '600' },
  cancel: {
    ...CANCEL,
    position: 'absolute',
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
  },
  hint: { position: 'absolute', paddingHorizontal: 12, borderRadius: HINT / 2 },
  hintText: { fontSize: typography.small.fontSize, lineHeight: HINT },
  dock: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    borderTopLeftRadius: 28,
    borderTopRightRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
