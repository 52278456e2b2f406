/** Builds draw under the status bar on every API level: `edgeToEdgeEnabled` in the Android project. */
const ANDROID_EDGE_TO_EDGE_ENABLED = true;

const FIRST_LEVEL_EDGE_TO_EDGE = 35;

function androidDrawsUnderStatusBar(
  apiLevel: number,
  edgeToEdgeEnabled = ANDROID_EDGE_TO_EDGE_ENABLED,
): boolean {
  return edgeToEdgeEnabled || apiLevel >= FIRST_LEVEL_EDGE_TO_EDGE;
}

export function resolveAppSafeAreaTop(input: {
  platform: string;
  apiLevel: number;
  insetTop: number;
  edgeToEdgeEnabled?: boolean;
}): number {
  const { platform, apiLevel, insetTop, edgeToEdgeEnabled } = input;
  const covered = platform !== 'android' || androidDrawsUnderStatusBar(apiLevel, edgeToEdgeEnabled);
  return covered ? Math.max(0, insetTop) : 0;
}

export function resolveAppSafeAreaBottom(input: {
  platform: string;
  insetBottom: number;
  initialInsetBottom?: number;
  nativeInsetBottom?: number;
}): number {
  const { platform, insetBottom, initialInsetBottom = 0, nativeInsetBottom = 0 } = input;
  if (platform !== 'android') return Math.max(0, insetBottom);
  return Math.max(0, insetBottom, initialInsetBottom, nativeInsetBottom);
}
