import { useEffect, useState } from 'react';
import { formatElapsed } from '@/foundation/time/timeFormat';

/** How long it has been since then, counted every second; empty before it has begun. */
export function useElapsed(since: number | null): string {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (since === null) return undefined;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [since]);
  return since === null ? '' : formatElapsed((now - since) / 1000);
}
