import { decideLiveLinkmicApply, listLiveLinkmicApplies } from '@/foundation/api/live/linkmic';
import { errorText } from '@/foundation/errors/errorText';
import { createStore } from '@/foundation/flow/store';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { liveDisplayName } from '@/live/liveWords';
import { startPolling } from './startPolling';

const APPLIES_POLL_MS = 2500;
/** A question that was waved away is asked again after this time. */
const ASK_AGAIN_MS = 12_000;

/** Accepts or rejects a viewer's request for the stage; fails with a text for the host. */
export async function decideLinkmicApply(
  applyId: string,
  decision: 'approve' | 'reject',
): Promise<string> {
  await decideLiveLinkmicApply(applyId, decision);
  return t(decision === 'approve' ? 'live.guest.approved' : 'live.guest.rejected');
}

export function linkmicDecisionError(error: unknown, decision: 'approve' | 'reject'): string {
  const isNotThere = error instanceof Error && /linkmic_publish_grant_failed/i.test(error.message);
  if (isNotThere) return t('live.guest.publishGrantFailed');
  const isWelcome = decision === 'approve';
  return errorText(error, isWelcome ? 'live.guest.promoteFailed' : 'live.common.actionFailed');
}

/** Asks the host about each request for the stage, one at a time. Returns a function that stops it. */
export function promptLinkmicApplies(
  sessionId: string,
  findName: (id: string) => Promise<string | undefined>,
): () => void {
  const decided = new Set<string>();
  const waiting = createStore<readonly string[]>([]);
  /** The request about which the host is being asked. */
  let asked: string | undefined;
  let isOver = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const answer = async (applyId: string, decision: 'approve' | 'reject') => {
    // An answered request may still be listed until the service has handled the answer; the host isn't asked again.
    clearTimeout(timer);
    const message = await decideLinkmicApply(applyId, decision).then(
      (done) => {
        decided.add(applyId);
        return done;
      },
      (error: unknown) => linkmicDecisionError(error, decision),
    );
    if (asked === applyId) release();
    showThemedAlert({ message });
  };
  const release = () => {
    clearTimeout(timer);
    asked = undefined;
  };
  const promptApply = async (applyId: string, applicant: string) => {
    asked = applyId;
    const name = (await findName(applicant)) ?? applicant;
    if (isOver || asked !== applyId) return;
    timer = setTimeout(release, ASK_AGAIN_MS);
    const who = liveDisplayName(name, t('live.common.viewer'));
    showThemedAlert({
      title: t('live.guest.applyTitle'),
      message: t('live.guest.applyMessage', { who }),
      // Nobody is asked about a guest who has left.
      until: waitUntil(() => !waiting.get().includes(applyId) || undefined, waiting.subscribe),
      // Neither button is the cancel button: a tap beside them decides nothing.
      buttons: [
        { text: t('live.common.reject'), onPress: () => void answer(applyId, 'reject') },
        { text: t('live.common.approve'), onPress: () => void answer(applyId, 'approve') },
      ],
    });
  };

  const stop = startPolling(
    () => listLiveLinkmicApplies(sessionId),
    ({ items }) => {
      const listed = items.map(({ applyId }) => applyId);
      waiting.set(listed);
      if (asked && !listed.includes(asked)) release();
      const next = items.find(({ applyId }) => !decided.has(applyId));
      if (next && !asked) void promptApply(next.applyId, next.applicantImUserId);
    },
    APPLIES_POLL_MS,
  );
  return () => {
    isOver = true;
    stop();
    waiting.set([]);
    clearTimeout(timer);
  };
}
