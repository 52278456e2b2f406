import { errorText } from '@/foundation/errors/errorText';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { t } from '@/foundation/i18n/texts';
import { withAccount } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';

/** Somebody who signs out waits no longer for what they have changed. */
const PATIENCE_MS = 10_000;

function openPrivacyChanges(_me: string, isHere: () => boolean) {
  const queues = { rules: serialQueue(), lists: serialQueue() };
  let unsaved = 0;
  let isEnding = false;
  return {
    async save(kind: keyof typeof queues, change: () => Promise<void>): Promise<void> {
      unsaved += 1;
      try {
        // What waited longer than its account must not be done for the next one.
        await queues[kind](async () => isHere() && change());
      } catch (error) {
        console.warn('[privacy] not saved', error);
        // Nobody would read it any more: it is told once the session has ended.
        if (isEnding || !isHere()) return;
        showThemedAlert({ message: errorText(error, 'privacy.saveFailed') });
      }
      unsaved -= 1;
    },
    async finish(): Promise<void> {
      isEnding = true;
      const done = Object.values(queues).map((inTurn) => inTurn(() => undefined));
      await withTimeout(Promise.all(done), PATIENCE_MS);
    },
    isUnsaved: () => unsaved > 0,
  };
}

async function tellUnsaved(): Promise<void> {
  // Questions and news of a session go with it: this is said after that.
  await Promise.resolve();
  showThemedAlert({ message: t('privacy.notSaved') });
}

const changesNow = withAccount(openPrivacyChanges, ({ isUnsaved }) => {
  if (isUnsaved()) void tellUnsaved();
});

/** Those of a kind one after another, each on what was accepted last. Tells of a failure, also after a log-out. */
export const savePrivacyChange = async (
  kind: 'rules' | 'lists',
  change: () => Promise<void>,
): Promise<void> => changesNow()?.save(kind, change);

/** What somebody has closed before they sign out is closed. */
export const finishPrivacyChanges = async (): Promise<void> => changesNow()?.finish();
