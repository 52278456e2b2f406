import { useRef, useState } from 'react';
import { errorText } from '@/foundation/errors/errorText';
import type { Phrase } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { hideToast, showToast } from '@/foundation/ui/toasts/toasts';

export interface Action<A extends unknown[], T> {
  /** Undefined when it failed, which has been said by then, or runs already. */
  run(...given: A): Promise<T | undefined>;
  isRunning: boolean;
}

interface Failure {
  /** Said of a failure that has no words of its own. */
  failed: Phrase;
  /** For a page that says it in its own place. */
  onError?: (error: unknown) => void;
}

async function attempt<T>(work: () => Promise<T>, { failed, onError }: Failure) {
  const me = myId();
  // What is tried anew leaves no word of its last failure behind.
  hideToast();
  try {
    return await work();
  } catch (error) {
    // Nobody who signs in meanwhile hears of it. Whoever only left the page does.
    if (myId() !== me) return undefined;
    if (onError) onError(error);
    else showToast({ type: 'error', text1: errorText(error, failed) });
    return undefined;
  }
}

/** What a button does: it can't run twice at once, and whoever pressed hears of its failure. */
export function useAction<A extends unknown[], T>(
  work: (...given: A) => Promise<T>,
  failed: Phrase,
  onError?: (error: unknown) => void,
): Action<A, T> {
  const [isRunning, setRunning] = useState(false);
  const isBusy = useRef(false);
  const run = async (...given: A) => {
    if (isBusy.current) return undefined;
    isBusy.current = true;
    setRunning(true);
    const outcome = await attempt(() => work(...given), { failed, onError });
    isBusy.current = false;
    setRunning(false);
    return outcome;
  };
  return { run, isRunning };
}
