import type { RefObject } from 'react';
import type { View } from 'react-native';

interface Capture {
  width?: number;
  height?: number;
  /** Without its ending. */
  fileName: string;
}

export const loadCapture = () => import('react-native-view-shot');

/** Makes a PNG picture of a view and returns its address. */
export async function captureView(view: RefObject<View | null>, capture: Capture): Promise<string> {
  const { captureRef } = await loadCapture();
  return captureRef(view, { format: 'png', quality: 1, ...capture });
}
