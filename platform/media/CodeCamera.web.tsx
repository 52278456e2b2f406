import { useEffect, useRef } from 'react';
import type { CodeCameraProps } from './CodeCamera.types';
import { decodeQrFromFrame } from './codeReader.web';

const LOOKS_EVERY_MS = 200;

async function openCamera(): Promise<MediaStream> {
  return navigator.mediaDevices.getUserMedia({ video: { facingMode: { ideal: 'environment' } } });
}

export function CodeCamera({ isActive, onCode, onUnavailable }: CodeCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const latest = useRef({ isActive, onCode, onUnavailable });
  useEffect(() => {
    latest.current = { isActive, onCode, onUnavailable };
  });
  useEffect(() => {
    let isShown = true;
    let stream: MediaStream | undefined;
    openCamera().then(
      (opened) => {
        stream = opened;
        if (isShown && video.current) video.current.srcObject = opened;
        else opened.getTracks().forEach((track) => track.stop());
      },
      () => isShown && latest.current.onUnavailable(),
    );
    const timer = setInterval(() => {
      if (!latest.current.isActive || !video.current) return;
      const text = decodeQrFromFrame(video.current);
      if (text) latest.current.onCode(text);
    }, LOOKS_EVERY_MS);
    return () => {
      isShown = false;
      clearInterval(timer);
      stream?.getTracks().forEach((track) => track.stop());
    };
  }, []);
  return <video ref={video} autoPlay muted playsInline style={FILL} />;
}

const FILL = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  objectFit: 'cover',
} as const;
