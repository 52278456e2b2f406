import { RTCView, type MediaStream } from '@livekit/react-native-webrtc';
import { LocalVideoTrack, TrackEvent } from 'livekit-client';
import { useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import type { VideoTrackViewProps } from './VideoTrackView.types';

export function VideoTrackView(props: VideoTrackViewProps) {
  const { picture, isMirrored = false, isWhole = false, isAbove = false } = props;
  // A camera that was turned round comes on another stream.
  const subscribe = (tell: () => void) => {
    if (!(picture instanceof LocalVideoTrack)) return () => undefined;
    picture.on(TrackEvent.Restarted, tell);
    return () => void picture.off(TrackEvent.Restarted, tell);
  };
  const stream = useSyncExternalStore(subscribe, () => picture.mediaStream);
  return (
    <RTCView
      streamURL={(stream as unknown as MediaStream | undefined)?.toURL() ?? ''}
      objectFit={isWhole ? 'contain' : 'cover'}
      mirror={isMirrored}
      zOrder={isAbove ? 1 : 0}
      style={StyleSheet.absoluteFill}
    />
  );
}
