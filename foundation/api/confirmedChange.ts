import { AppError } from '@/foundation/errors/appError';
import { delay, withTimeout } from '@/foundation/flow/withTimeout';
import type { Phrase } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { isOffline } from '@/platform/device/network';
import { hasAnswer } from './idempotentCall';

/** Lines come back within seconds, and what was on its way arrives; whoever has pressed still waits. */
const LOOKS_AFTER_MS = [0, 1000, 2000];
/** Of each look: a line that stays silent keeps nobody for minutes. */
const PATIENCE_MS = 5000;

/**
 * Makes a change whose answer may get lost, as behind a proxy or on a line that breaks. Before anybody hears of a
 * failure, `findOutcome` asks how things stand: it gives what has come of the change, undefined where nothing has.
 * Where nobody can say, it fails with `unconfirmed` and the words for that.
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
