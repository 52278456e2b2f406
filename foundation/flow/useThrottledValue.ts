import { useEffect, useRef, useState } from 'react';

/** The value, updated at most every `everyMs`. */
export function useThrottledValue<T>(value: T, everyMs: number): T {
  const [shown, setShown] = useState(value);
  const shownAt = useRef(0);
  useEffect(() => {
    const show = () => {
      shownAt.current = Date.now();
      setShown(value);
    };
    // A browser takes a time long gone for one far ahead.
    const timer = setTimeout(show, Math.max(0, shownAt.current + everyMs - Date.now()));
    return () => clearTimeout(timer);
  }, [value, everyMs]);
  return shown;
}
