import type { RefObject } from 'react';
import type { View } from 'react-native';

interface Capture {
  width?: number;
  height?: number;
  fileName: string;
}

const SHARPNESS = 3;

export const loadCapture = () => import('modern-screenshot');

export async function captureView(
  view: RefObject<View | null>,
  { width, height }: Capture,
): Promise<string> {
  const { domToPng } = await loadCapture();
  // In a browser a view is its element.
  const element = view.current as unknown as HTMLElement;
  const scale = width && height ? width / element.offsetWidth : SHARPNESS;
  return domToPng(element, { scale });
}
