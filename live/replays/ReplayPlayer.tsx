import { useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { callOverlay } from '@/calls/callOverlay';
import { SeekBar } from '@/chat/media/SeekBar';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { onForegroundChange } from '@/platform/device/appState';
import { VideoSurface } from '@/platform/media/VideoSurface';
import type { VideoHandle, VideoProgress } from '@/platform/media/VideoSurface.types';
import { liveColors } from '@/live/liveColors';
import { useIsInCall } from '@/live/room/muteDuringCalls';
import { formatReplayDuration, type ReplayStatus } from './replay';

export type ReplayPlayerVariant = ReplayStatus | 'unavailable';

interface ReplayPlayerProps {
  playUrl: string | null;
  variant?: ReplayPlayerVariant;
  removedReason?: string | null;
  onBack(): void;
  onMore?(): void;
}

/** The player at the top of the page, or the reason why the replay can't be played. */
export function ReplayPlayer(props: ReplayPlayerProps) {
  const { playUrl, variant = 'ready', removedReason, onBack, onMore } = props;
  const t = useTexts();
  const { width } = useWindowDimensions();
  const isPlayable = variant === 'ready' && !!playUrl;
  return (
    <View style={[styles.band, { height: bandHeight(width) }]}>
      {isPlayable ? (
        <Film uri={playUrl} />
      ) : (
        <DeadCard variant={variant} removedReason={removedReason} />
      )}
      <View pointerEvents="box-none" style={styles.top}>
        <Tappable aria-label={t('common.back')} onPress={onBack} style={styles.round}>
          <Icon name="chevron-back" size={20} color={liveColors.text} />
        </Tappable>
        {isPlayable && (
          <Text {...SNUG_TEXT} style={styles.tag}>
            {t('live.playerModal.title')}
          </Text>
        )}
        <View pointerEvents="none" style={styles.gap} />
        {isPlayable && onMore && (
          <Tappable aria-label={t('live.player.more')} onPress={onMore} style={styles.round}>
            <Icon name="ellipsis-horizontal" size={20} color={liveColors.text} />
          </Tappable>
        )}
      </View>
    </View>
  );
}

const bandHeight = (width: number) => Math.round(Math.min(260, Math.max(208, width * 0.59)));

const DEAD: Record<ReplayPlayerVariant, [IconName, PlainTextKey, PlainTextKey]> = {
  removed: [
    'shield-checkmark-outline',
    'live.replay.deadRemoved',
    'live.replay.removedDefaultReason',
  ],
  expired: ['time-outline', 'live.replay.deadExpired', 'live.replay.deadExpiredDesc'],
  processing: ['time-outline', 'live.replay.deadProcessing', 'live.replay.deadProcessingDesc'],
  failed: ['information-circle-outline', 'live.replay.statusFailed', 'live.replay.deadFailedDesc'],
  unavailable: [
    'information-circle-outline',
    'live.replay.deadUnavailable',
    'live.replay.deadUnavailableDesc',
  ],
  ready: ['play', 'live.replay.deadLoading', 'live.replay.deadLoadingDesc'],
};

function DeadCard({
  variant,
  removedReason,
}: {
  variant: ReplayPlayerVariant;
  removedReason?: string | null;
}) {
  const t = useTexts();
  const [icon, title, why] = DEAD[variant];
  return (
    <View style={[StyleSheet.absoluteFill, styles.dead]}>
      <Icon name={icon} size={34} color={liveColors.playerIcon} />
      <Text role="heading" style={styles.deadTitle}>
        {t(title)}
      </Text>
      <Text numberOfLines={3} style={styles.deadWhy}>
        {(variant === 'removed' && removedReason) || t(why)}
      </Text>
    </View>
  );
}

const REST_AFTER_MS = 3000;
const START: VideoProgress = { position: 0, duration: 0, buffered: 0 };

/** Controls hide three seconds after the last touch, unless the video is paused. */
function useControls(isPaused: boolean) {
  const [areShown, setShown] = useState(true);
  const [touches, setTouches] = useState(0);
  const opacity = useSharedValue(1);
  useEffect(() => {
    opacity.set(withTiming(areShown ? 1 : 0, { duration: areShown ? 160 : 240 }));
  }, [areShown, opacity]);
  useEffect(() => {
    if (isPaused) return;
    const timer = setTimeout(() => setShown(false), REST_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isPaused, touches]);
  const show = () => {
    setShown(true);
    setTouches((count) => count + 1);
  };
  return { areShown, show, fading: useAnimatedStyle(() => ({ opacity: opacity.get() })) };
}

/** A call pauses the video until it is over, unless the user continues it before. */
function usePause() {
  const isCalled = useStore(callOverlay, ({ target }) => target !== null);
  const [wasCalled, setWasCalled] = useState(isCalled);
  const [pausedBy, setPausedBy] = useState<'user' | 'call' | null>(null);
  if (wasCalled !== isCalled) {
    setWasCalled(isCalled);
    if (pausedBy !== 'user') setPausedBy(isCalled ? 'call' : null);
  }
  const setPaused = (isPaused: boolean) => setPausedBy(isPaused ? 'user' : null);
  return [pausedBy !== null, setPaused] as const;
}

function Film({ uri }: { uri: string }) {
  const t = useTexts();
  const surface = useRef<VideoHandle>(null);
  const [isPaused, setPaused] = usePause();
  const isInCall = useIsInCall();
  const [isAway, setAway] = useState(false);
  const [progress, setProgress] = useState(START);
  const { areShown, show, fading } = useControls(isPaused);
  useEffect(() => onForegroundChange((isHere) => setAway(!isHere)), []);

  const { position, duration } = progress;
  const togglePlay = () => {
    if (isPaused && duration > 0 && position >= duration) surface.current?.seek(0);
    setPaused(!isPaused);
    show();
  };
  const seek = (to: number) => {
    surface.current?.seek(to);
    setProgress({ ...progress, position: to });
    show();
  };
  const controlTouches = areShown ? 'box-none' : 'none';
  const played = duration > 0 ? Math.min(1, position / duration) : 0;
  return (
    <>
      <VideoSurface
        ref={surface}
        uri={uri}
        isPaused={isPaused || isAway}
        isMuted={isInCall}
        onProgress={setProgress}
        onEnd={() => {
          setPaused(true);
          setProgress((last) => ({ ...last, position: last.duration }));
          show();
        }}
        onError={() => {
          setPaused(true);
          show();
        }}
      />
      <Pressable
        aria-label={t('live.playerModal.title')}
        onPress={show}
        style={StyleSheet.absoluteFill}
      />
      <Animated.View
        pointerEvents={controlTouches}
        style={[StyleSheet.absoluteFill, styles.middle, fading]}
      >
        <Tappable
          aria-label={t(isPaused ? 'message.play' : 'message.pause')}
          onPress={togglePlay}
          style={styles.toggle}
        >
          <Icon name={isPaused ? 'play' : 'pause'} size={24} color={liveColors.text} />
        </Tappable>
      </Animated.View>
      <Animated.View pointerEvents={controlTouches} style={[styles.bottom, fading]}>
        <SeekBar
          state={progress}
          onSeek={seek}
          timeText={formatReplayDuration}
          color={liveColors.brand}
        />
        <Tappable
          aria-label={t('live.player.fullscreen')}
          onPress={() => {
            surface.current?.presentFullscreen();
            show();
          }}
          style={styles.fullscreen}
        >
          <Icon name="scan-outline" size={18} color={liveColors.text} />
        </Tappable>
      </Animated.View>
      {!areShown && (
        <View pointerEvents="none" style={[styles.thread, { width: `${played * 100}%` }]} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  band: { overflow: 'hidden', backgroundColor: liveColors.player },
  top: {
    position: 'absolute',
    top: 6,
    left: 12,
    right: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
  },
  gap: { flex: 1 },
  round: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.shade,
  },
  tag: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: liveColors.shade,
    color: liveColors.text,
    ...typography.caption,
    fontWeight: '600',
  },
  dead: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 32, gap: 6 },
  deadTitle: { color: liveColors.text, ...typography.large, fontWeight: '600' },
  deadWhy: { color: liveColors.quiet, ...typography.small, textAlign: 'center' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  toggle: {
    width: 54,
    height: 54,
    borderRadius: 27,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.shade,
  },
  bottom: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    backgroundColor: liveColors.shade,
  },
  fullscreen: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  thread: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    height: 2.5,
    backgroundColor: liveColors.brand,
  },
});
