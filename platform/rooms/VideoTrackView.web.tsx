import { useEffect, useRef } from 'react';
import type { VideoTrackViewProps } from './VideoTrackView.types';

const FILL = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  objectFit: 'cover',
} as const;
const MIRRORED = { ...FILL, transform: 'scaleX(-1)' };
const WHOLE = { ...FILL, objectFit: 'contain' } as const;

export function VideoTrackView({ picture, isMirrored, isWhole }: VideoTrackViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    if (!element) return undefined;
    picture.attach(element);
    return () => void picture.detach(element);
  }, [picture]);
  const style = isWhole ? WHOLE : isMirrored ? MIRRORED : FILL;
  return <video ref={video} autoPlay muted playsInline style={style} />;
}
