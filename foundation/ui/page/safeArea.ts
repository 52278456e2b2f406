import { useEffect, useMemo, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import {
  initialWindowMetrics,
  useSafeAreaInsets,
  type EdgeInsets,
} from 'react-native-safe-area-context';
import { onForeground } from '@/platform/device/appState';
import { systemBars } from '@/platform/device/insets';
import { resolveAppSafeAreaBottom, resolveAppSafeAreaTop } from './safeAreaRules';

/** The space that system bars take from a screen. */
export function useAppSafeAreaInsets(): EdgeInsets {
  const { top, bottom, left, right } = useSafeAreaInsets();
  const nativeInsetBottom = useNavigationBarInset();
  return useMemo(
    () => ({
      top: resolveAppSafeAreaTop({
        platform: 'android',
        apiLevel: systemBars.apiLevel,
        insetTop: top,
      }),
      bottom: resolveAppSafeAreaBottom({
        platform: 'android',
        insetBottom: bottom,
        initialInsetBottom: initialWindowMetrics?.insets.bottom,
        nativeInsetBottom,
      }),
      left,
      right,
    }),
    [top, bottom, left, right, nativeInsetBottom],
  );
}

/** A modal has a window of its own, which begins under the status bar on every API level. */
export function useModalSafeAreaTop(): number {
  return Math.max(useAppSafeAreaInsets().top, systemBars.statusBarHeight);
}

function useNavigationBarInset(): number {
  const { width, height } = useWindowDimensions();
  const [inset, setInset] = useState(0);
  useEffect(() => {
    let current = true;
    const measure = async () => {
      // Without an answer the last known inset stays.
      const answer = await systemBars.measureNavigationBar().catch(() => null);
      if (current && answer !== null) setInset(Math.max(0, answer));
    };
    void measure();
    const stop = onForeground(() => void measure());
    return () => {
      current = false;
      stop();
    };
  }, [width, height]);
  return inset;
}
