import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import type { Talk } from './talk';

export const CANCEL = { width: 144, height: 52 };
const HINT = 22;
const GAP = 14;
const DOCK = 124;

/** Where the control begins on which lifting the finger sends nothing. */
export const cancelTop = (windowHeight: number, bottom: number): number =>
  Math.max(0, windowHeight - bottom - DOCK - GAP - HINT - GAP - CANCEL.height);

const clock = (milliseconds: number) => {
  const seconds = Math.floor(milliseconds / 1000);
  const two = (number: number) => String(number).padStart(2, '0');
  return `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`;
};

/** What is heard, for how long, and where the finger must go to take it back. */
export function RecordingOverlay({ talk }: { talk: Talk }) {
  const t = useTexts();
  const { height } = useWindowDimensions();
  const { bottom } = useAppSafeAreaInsets();
  const hold = useStore(talk.hold);
  const levels = useStore(talk.levels);
  const isCancelling = 'intent' in hold && hold.intent === 'cancel';
  const position = hold.phase === 'recording' ? hold.position : 0;
  const top = cancelTop(height, bottom);
  return (
    <View style={styles.dim}>
      <View style={[styles.bubble, isCancelling && styles.red]}>
        <View style={styles.levels}>
          {levels.map((level, at) => (
            <View
              key={at}
              style={[
                styles.level,
                { height: 4 + Math.round(20 * level), opacity: 0.55 + 0.45 * level },
              ]}
            />
          ))}
        </View>
        <Text aria-live="polite" style={styles.title}>
          {isCancelling ? t('voice.releaseToCancel') : clock(position)}
        </Text>
      </View>
      <View style={[styles.cancel, { top }, isCancelling && styles.red]}>
        <Icon name="close" size={24} color="#FFFFFF" />
      </View>
      <Text style={[styles.hint, { top: top + CANCEL.height + GAP }]}>
        {t(isCancelling ? 'voice.releaseToCancel' : 'voice.releaseToSend')}
      </Text>
      <View style={[styles.dock, { height: DOCK + bottom, paddingBottom: bottom }]}>
        <Icon name="mic" size={32} color="#FFFFFF" />
      </View>
    </View>
  );
}

const GROUND = 'rgba(32, 35, 43, 0.96)';

const styles = StyleSheet.create({
  dim: {
    ...StyleSheet.absoluteFill,
    backgroundColor: 'rgba(0, 0, 0, 0.38)',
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
    backgroundColor: GROUND,
  },
  red: { backgroundColor: '#D9482F' },
  levels: { height: 24, flexDirection: 'row', alignItems: 'center', gap: 3 },
  level: { width: 4, borderRadius: 2, backgroundColor: '#FFFFFF' },
  title: { color: '#FFFFFF', fontSize: 16, lineHeight: 21, fontWeight: '600' },
  cancel: {
    ...CANCEL,
    position: 'absolute',
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GROUND,
  },
  hint: { position: 'absolute', color: '#FFFFFF', fontSize: 14, lineHeight: HINT },
  dock: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    borderTopLeftRadius: 28,
    borderTopRightRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GROUND,
  },
});
