import { useEffect, useState } from 'react';
import { Easing, useSharedValue, withTiming, type SharedValue } from 'react-native-reanimated';

const easing = Easing.bezier(0.2, 0, 0, 1);

interface Appearance {
  /** Shown, or still on its way out. */
  isThere: boolean;
  /** From 0, hidden, to 1, shown. */
  progress: SharedValue<number>;
}

/** Lets something come and go in `duration` ms. */
export function useAppearance(visible: boolean, duration: number): Appearance {
  const [isThere, setThere] = useState(visible);
  if (visible && !isThere) setThere(true);
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.set(withTiming(visible ? 1 : 0, { duration, easing }));
    if (visible) return;
    // By the clock, not by the end of an animation: those stand still while the app is hidden.
    const timer = setTimeout(() => setThere(false), duration);
    return () => clearTimeout(timer);
  }, [visible, duration, progress]);
  return { isThere, progress };
}
