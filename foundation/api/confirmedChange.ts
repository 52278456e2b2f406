import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { delay, withTimeout } from '@/foundation/flow/withTimeout';
import type { Phrase } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { isOffline } from '@/platform/device/network';
import { hasAnswer } from './idempotentCall';

/** Connections usually come back within seconds, while the user still waits. */
const LOOKS_AFTER_MS = [0, 1000, 2000];
/** The time limit of each look, since a silent connection would keep the user waiting for minutes. */
const PATIENCE_MS = 5000;

/**
 * Makes a change whose answer may get lost, as behind a proxy or when the connection breaks. Before a failure is
 * reported, `findOutcome` checks whether the change was made: it returns the result, or undefined if it wasn't. When
 * that can't be found out, this fails with `unconfirmed` and its text.
 */
export async function confirmedChange<T>(
  change: () => Promise<T>,
  findOutcome: () => Promise<T | undefined>,
  unconfirmed: Phrase = 'failure.unconfirmed',
): Promise<T> {
  const me = myId();
  const hadNetwork = !isOffline();
  try {
    return await change();
  } catch (error) {
    if (hasAnswer(error) || !hadNetwork) throw error;
    let isKnown = false;
    for (const pause of LOOKS_AFTER_MS) {
      await delay(pause);
      // The next account's things say nothing of this change.
      if (myId() !== me) throw error;
      try {
        const outcome = await withTimeout(findOutcome(), PATIENCE_MS);
        if (outcome !== undefined) return outcome;
        isKnown = true;
      } catch (failure) {
        console.warn('[api] unknown what came of a change', failure);
      }
    }
    throw isKnown ? error : new AppError('unconfirmed', unconfirmed);
  }
}

/** Deletes something, also if the answer gets lost. What is gone already is as the user wanted. */
export function confirmedDeletion(remove: () => Promise<void>): Promise<true> {
  const isGone = async (): Promise<true> => {
    await remove().catch((error: unknown) => {
      if (errorReason(error) !== 'notFound') throw error;
    });
    return true;
  };
  return confirmedChange(isGone, isGone);
}
