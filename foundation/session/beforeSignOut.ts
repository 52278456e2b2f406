import { withTimeout } from '@/foundation/flow/withTimeout';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { withAccount } from './perAccount';

interface Unfinished {
  /** The text that tells the user that the change may not have been made. */
  lost: PlainTextKey;
  end: Promise<unknown>;
}

function createUnfinished() {
  return { works: new Set<Unfinished>(), isEnding: false };
}

async function tellLost(works: ReadonlySet<Unfinished>): Promise<void> {
  // The end of the session closes its alerts, so this one is shown after that.
  await Promise.resolve();
  for (const lost of new Set([...works].map((work) => work.lost))) {
    showThemedAlert({ message: t(lost) });
  }
}

const unfinishedNow = withAccount(createUnfinished, ({ works }) => void tellLost(works));

/**
 * Runs a change that users rely on once they have tapped, such as a privacy setting. A sign-out waits for it; if the
 * session ends before it is done, they read `lost`.
 */
export async function beforeSignOut<T>(work: () => Promise<T>, lost: PlainTextKey): Promise<T> {
  const own = unfinishedNow();
  const running = work();
  const entry = { lost, end: running.catch(() => undefined) };
  own?.works.add(entry);
  try {
    const outcome = await running;
    own?.works.delete(entry);
    return outcome;
  } catch (error) {
    // During a sign-out the entry stays, so that `lost` is shown afterwards.
    if (!own?.isEnding) own?.works.delete(entry);
    throw error;
  }
}

/** Called when a session begins to end: waits for unfinished work that can still succeed. */
export async function finishBeforeSignOut(patienceMs: number): Promise<void> {
  const own = unfinishedNow();
  if (!own) return;
  own.isEnding = true;
  const ends = [...own.works].map(({ end }) => end);
  if (patienceMs > 0 && ends.length > 0) {
    await withTimeout(Promise.all(ends), patienceMs).catch(() => undefined);
  }
}
