import { useRef, useState } from 'react';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import { attempt, type TellFailure } from './attempt';

export interface Action<A extends unknown[], T> {
  /** Runs the action. Undefined if it has failed, which the user was told, or if it is running already. */
  run(...given: A): Promise<T | undefined>;
  isRunning: boolean;
}

/** The action of a button: runs once at a time, and tells the user of its failure. */
export function useAction<A extends unknown[], T>(
  work: (...given: A) => Promise<T>,
  failure: PlainTextKey | TellFailure,
): Action<A, T> {
  const [isRunning, setRunning] = useState(false);
  const isBusy = useRef(false);
  const run = async (...given: A) => {
    if (isBusy.current) return undefined;
    isBusy.current = true;
    setRunning(true);
    const outcome = await attempt(() => work(...given), failure);
    isBusy.current = false;
    setRunning(false);
    return outcome;
  };
  return { run, isRunning };
}
