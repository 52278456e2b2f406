import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { liveColors } from '@/live/liveColors';
import type { ReplayStatusStage } from './replayStage';

interface ReplayStatusCardProps {
  stage: ReplayStatusStage;
  onOpen(): void;
  onContact(): void;
  onViewReason(): void;
  /** Until when it can be seen. */
  expireNote?: string;
  /** Why it was rejected. */
  reason?: string | null;
}

const FADE_MS = 120;

/** The stage of the replay of a live that has just ended. */
export function ReplayStatusCard(props: ReplayStatusCardProps) {
  const { stage } = props;
  const [shown, setShown] = useState(stage);
  const opacity = useSharedValue(1);
  useEffect(() => {
    opacity.set(withTiming(stage === shown ? 1 : 0, { duration: FADE_MS }));
    if (stage === shown) return;
    // A newer stage replaces one that was about to show.
    const timer = setTimeout(() => setShown(stage), FADE_MS);
    return () => clearTimeout(timer);
  }, [stage, shown, opacity]);
  const fading = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  const { v9 } = useAppTheme().theme;
  return (
    <Animated.View
      aria-live="polite"
      style={[styles.card, { backgroundColor: v9.bgCard }, shown !== 'none' && styles.high, fading]}
    >
      <Content {...props} stage={shown} />
    </Animated.View>
  );
}

const TITLES: Record<ReplayStatusStage, PlainTextKey> = {
  none: 'live.endedCard.noneTitle',
  processing: 'live.replay.statusProcessing',
  reviewing: 'live.replay.statusProcessing',
  ready: 'live.replay.statusReady',
  failed: 'live.replay.statusFailed',
  rejected: 'live.ended.rejectedTitle',
};

function Content(props: ReplayStatusCardProps) {
  const { stage, expireNote, reason, onOpen, onContact, onViewReason } = props;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const isWorking = stage === 'processing' || stage === 'reviewing';
  const about: Record<ReplayStatusStage, string> = {
    none: t('live.replay.noneSub'),
    processing: t('live.replay.subProcessing'),
    reviewing: t('live.replay.subReviewing'),
    ready: expireNote
      ? t('live.replay.subReadyWithExpire', { expireNote })
      : t('live.replay.subReady'),
    failed: t('live.replay.subFailed'),
    rejected: t('live.replay.subRejected', {
      reason: reason || t('live.ended.defaultRejectReason'),
    }),
  };
  return (
    <>
      <Text role="heading" style={common.rowTitleMedium}>
        {t(TITLES[stage])}
      </Text>
      {(isWorking || stage === 'ready') && <Steps stage={stage} />}
      {isWorking && <Sweep />}
      <Text style={common.subText}>{about[stage]}</Text>
      {isWorking && (
        <Button kind="tonal" disabled label={t('live.replay.ctaView')} onPress={onOpen} />
      )}
      {stage === 'ready' && <Button label={t('live.replay.ctaView')} onPress={onOpen} />}
      {stage === 'failed' && (
        <Button kind="tonal" label={t('live.replay.ctaContact')} onPress={onContact} />
      )}
      {stage === 'rejected' && (
        <Button kind="tonal" label={t('live.replay.ctaReason')} onPress={onViewReason} />
      )}
    </>
  );
}

const STEPS = [
  'live.replay.stepRecorded',
  'live.replay.stepTranscoding',
  'live.replay.stepReview',
  'live.replay.stepLive',
] as const;
const REACHED: Partial<Record<ReplayStatusStage, number>> = {
  processing: 1,
  reviewing: 2,
  ready: 3,
};

function Steps({ stage }: Pick<ReplayStatusCardProps, 'stage'>) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const reached = REACHED[stage] ?? 0;
  return (
    <View style={styles.steps}>
      {STEPS.map((label, index) => {
        const isDone = index < reached || stage === 'ready';
        const isActive = !isDone && index === reached;
        const dot = isDone ? liveColors.done : isActive ? v9.brand : v9.bgField;
        const line = index <= reached ? liveColors.done : v9.bgField;
        return (
          <View key={label} style={styles.step}>
            {index > 0 && <View style={[styles.line, { backgroundColor: line }]} />}
            <View style={[styles.dot, { backgroundColor: dot }]}>
              {isDone && <Icon name="checkmark" size={12} color={liveColors.text} />}
            </View>
            <Text
              {...SNUG_TEXT}
              style={[
                styles.label,
                { color: isDone ? v9.textTitle : isActive ? v9.brandDeep : v9.textSub },
                isActive && styles.active,
              ]}
            >
              {t(label)}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

const SWEEP_MS = 1100;

/** A progress bar for work of unknown length. */
function Sweep() {
  const { v9 } = useAppTheme().theme;
  const place = useSharedValue(-90);
  useEffect(() => {
    place.set(withRepeat(withTiming(360, { duration: SWEEP_MS, easing: Easing.linear }), -1));
    return () => cancelAnimation(place);
  }, [place]);
  const moving = useAnimatedStyle(() => ({ transform: [{ translateX: place.get() }] }));
  return (
    <View style={[styles.track, { backgroundColor: v9.bgField }]}>
      <Animated.View style={[styles.sweep, { backgroundColor: v9.brand }, moving]} />
    </View>
  );
}

const DOT = 20;

const styles = StyleSheet.create({
  card: { gap: 12, padding: 16, borderRadius: 16 },
  high: { minHeight: 176 },
  steps: { flexDirection: 'row' },
  step: { flex: 1, alignItems: 'center', gap: 6 },
  line: {
    position: 'absolute',
    top: DOT / 2 - 1,
    left: '-50%',
    right: '50%',
    // From the edge of one dot to that of the next.
    marginHorizontal: DOT / 2,
    height: 2,
  },
  dot: {
    width: DOT,
    height: DOT,
    borderRadius: DOT / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { ...typography.caption, textAlign: 'center' },
  active: { fontWeight: '600' },
  track: { height: 3, borderRadius: 2, overflow: 'hidden' },
  sweep: { width: 90, height: 3, borderRadius: 2 },
});
