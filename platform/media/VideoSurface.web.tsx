import { useEffect, useImperativeHandle, useRef } from 'react';
import type { VideoSurfaceProps } from './VideoSurface.types';

const fill = { position: 'absolute', inset: 0, width: '100%', height: '100%' } as const;

const bufferedOf = ({ buffered }: HTMLVideoElement) =>
  buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;

export function VideoSurface(props: VideoSurfaceProps) {
  const { ref, uri, isPaused, isAnimation, isMuted, onProgress, onBuffering, onEnd, onError } =
    props;
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    if (isPaused) {
      element.pause();
      // Nobody would see the call that has paused it.
      if (document.fullscreenElement === element) void document.exitFullscreen();
      return;
    }
    // After a failure the video has to be loaded again, and goes on from the same place.
    if (element.error) {
      const { currentTime } = element;
      element.load();
      element.currentTime = currentTime;
    }
    // Refused where the browser wants another tap first; the controls still say "play".
    element.play().catch(() => undefined);
  }, [uri, isPaused]);
  useImperativeHandle(
    ref,
    () => ({
      seek(seconds) {
        if (video.current) video.current.currentTime = seconds;
      },
      // Refused without a tap just before.
      presentFullscreen: () => void video.current?.requestFullscreen().catch(() => undefined),
    }),
    [],
  );
  const tellProgress = () => {
    if (!video.current) return;
    const { currentTime, duration } = video.current;
    onProgress?.({
      position: currentTime,
      duration: Number.isFinite(duration) ? duration : 0,
      buffered: bufferedOf(video.current),
    });
  };
  return (
    <video
      ref={video}
      src={uri}
      playsInline
      loop={isAnimation}
      muted={isAnimation || isMuted}
      preload="auto"
      style={fill}
      onLoadedData={tellProgress}
      onTimeUpdate={tellProgress}
      onProgress={tellProgress}
      onWaiting={() => onBuffering?.(true)}
      onCanPlay={() => onBuffering?.(false)}
      onPlaying={() => onBuffering?.(false)}
      onEnded={onEnd}
      onError={onError}
    />
  );
}
