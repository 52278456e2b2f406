import { errorReason } from '@/foundation/errors/errorReason';
import { errorDetail, errorText } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { hideToast, showToast } from '@/foundation/ui/toasts/toasts';

export type TellFailure = (error: unknown) => void;

/** The text for failures without one of their own, or a function that words every failure. */
type Words = PlainTextKey | ((error: unknown) => string);

const wordsOf = (error: unknown, words: Words) =>
  typeof words === 'function' ? words(error) : errorText(error, words);

/** Shows a failure in a toast. */
export const toastFailure =
  (words: Words): TellFailure =>
  (error) =>
    showToast({ type: 'error', text1: wordsOf(error, words) });

/** Shows a failure in an alert, which stays until the user closes it. */
export const alertFailure =
  (words: Words): TellFailure =>
  (error) =>
    showThemedAlert({ message: wordsOf(error, words) });

/** Changes that may have been made aren't called a failure, and a reason that repeats the title is left out. */
function titleAndReason(error: unknown, failed: PlainTextKey, reason = errorDetail(error)) {
  const title = t(failed);
  if (errorReason(error) === 'unconfirmed' && reason) return { title: reason };
  return { title, reason: reason === title ? undefined : reason };
}

/**
 * An alert with the failed action as its title, and below it the reason or a hint. Where `about` gives a name, that is
 * the title.
 */
export const explainFailure =
  (failed: PlainTextKey, hint?: PlainTextKey, about?: () => string | undefined): TellFailure =>
  (error) => {
    const { title, reason } = titleAndReason(error, failed);
    const message = reason ?? (hint && t(hint));
    const whom = about?.();
    if (!whom) return showThemedAlert({ title, message });
    showThemedAlert({ title: whom, message: [title, message].filter(Boolean).join('\n') });
  };

/** As `explainFailure`, but in a toast. `words` replaces the reason. */
export const toastExplained =
  (failed: PlainTextKey, words?: Words): TellFailure =>
  (error) => {
    const said = words && wordsOf(error, words);
    const { title: text1, reason: text2 } = titleAndReason(error, failed, said);
    showToast({ type: 'error', text1, text2 });
  };

/**
 * Runs an action of the user and tells them if it fails, also when they have left the page, but never another user who
 * has signed in meanwhile. Returns undefined after a failure, and when the user is gone.
 */
export async function attempt<T>(
  work: () => Promise<T>,
  failure: PlainTextKey | TellFailure,
): Promise<T | undefined> {
  const me = myId();
  // A new try takes away the message about the last failure.
  hideToast();
  try {
    const outcome = await work();
    return myId() === me ? outcome : undefined;
  } catch (error) {
    console.warn('[action]', error);
    const tell = typeof failure === 'function' ? failure : toastFailure(failure);
    if (myId() === me) tell(error);
    return undefined;
  }
}

/** As `attempt`, for work without a result: returns whether it succeeded. */
export const succeeds = async (
  work: () => Promise<unknown>,
  failure: PlainTextKey | TellFailure,
): Promise<boolean> => (await attempt(() => work().then(() => true), failure)) === true;
