import { useEffect, useEffectEvent, useReducer, useState } from 'react';
import { dismissSplashCover } from '@/app/startup/splashCoverState';
import { isOffline, onNetworkChange } from '@/platform/device/network';
import { nextAttempt, firstAttempt, type PageAttempt, type PageEvent } from './pageAttempts';
import { createLoginWebReadyGate } from './readyGate';

const PAGE_TIMEOUT_MS = 15_000;

/** Follows the hosted page from its first request until it is there, host by host. */
export function useLoginPage(candidates: readonly string[]) {
  const [page, dispatch] = useReducer(
    (state: PageAttempt, event: PageEvent) => nextAttempt(state, event, candidates.length),
    firstAttempt,
  );
  const [gate] = useState(createLoginWebReadyGate);

  useEffect(() => {
    const timer = setTimeout(
      () => dispatch({ type: 'timedOut', attempt: page.attempt }),
      PAGE_TIMEOUT_MS,
    );
    return () => clearTimeout(timer);
  }, [page.attempt]);

  useEffect(() => {
    if (page.phase !== 'loading') dismissSplashCover();
  }, [page.phase]);

  function report(event: Exclude<PageEvent, { type: 'ready' | 'loadStarted' }>) {
    if (event.type === 'retry') gate.disarm();
    dispatch(event);
  }

  const lacksNetwork = page.phase === 'failed' && /network|timeout/.test(page.failure);
  const retryOnline = useEffectEvent(() => !isOffline() && report({ type: 'retry' }));
  useEffect(() => (lacksNetwork ? onNetworkChange(retryOnline) : undefined), [lacksNetwork]);

  const base = candidates[Math.min(page.candidate, candidates.length - 1)] ?? '';
  return {
    page,
    base,
    loadStarted() {
      gate.arm(page.attempt);
      dispatch({ type: 'loadStarted' });
    },
    ready() {
      if (gate.accept(page.attempt)) dispatch({ type: 'ready' });
    },
    report,
  };
}
