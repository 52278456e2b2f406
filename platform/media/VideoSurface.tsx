import { useVideoPlayer, VideoView, type VideoPlayer } from 'expo-video';
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { VideoSurfaceProps } from './VideoSurface.types';

const PROGRESS_EVERY_S = 0.25;

function setMuted(player: VideoPlayer, isMuted: boolean): void {
  player.muted = isMuted;
}

export function VideoSurface(props: VideoSurfaceProps) {
  const { ref, uri, isPaused, isAnimation = false, isMuted = false } = props;
  const player = useVideoPlayer(uri, (created) => {
    created.timeUpdateEventInterval = PROGRESS_EVERY_S;
    created.loop = isAnimation;
  });
  const view = useRef<VideoView>(null);
  const tellProgress = useEffectEvent(() => {
    const { currentTime, duration, bufferedPosition } = player;
    props.onProgress?.({
      position: currentTime,
      duration: Number.isFinite(duration) ? duration : 0,
      buffered: Math.max(0, bufferedPosition),
    });
  });
  const tellStatus = useEffectEvent((status: string) => {
    if (status === 'error') return props.onError?.();
    props.onBuffering?.(status !== 'readyToPlay');
    if (status === 'readyToPlay') tellProgress();
  });
  const tellEnd = useEffectEvent(() => props.onEnd?.());

  useEffect(() => {
    const subscriptions = [
      player.addListener('statusChange', ({ status }) => tellStatus(status)),
      player.addListener('timeUpdate', () => tellProgress()),
      player.addListener('playToEnd', () => tellEnd()),
    ];
    return () => subscriptions.forEach((subscription) => subscription.remove());
  }, [player]);
  useEffect(() => setMuted(player, isAnimation || isMuted), [player, isAnimation, isMuted]);
  useEffect(() => {
    if (isPaused) player.pause();
    else player.play();
  }, [player, isPaused]);
  useImperativeHandle(
    ref,
    () => ({
      seek(seconds) {
        player.currentTime = seconds;
      },
      presentFullscreen: () => void view.current?.enterFullscreen().catch(() => undefined),
    }),
    [player],
  );
  return (
    <VideoView
      ref={view}
      player={player}
      nativeControls={false}
      contentFit="contain"
      // Fades with the layer that it lies on, and lets the controls lie above it.
      surfaceType="textureView"
      style={StyleSheet.absoluteFill}
    />
  );
}
