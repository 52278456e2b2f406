import { getTaskCenterXBinding } from '@/foundation/api/taskCenter/xAccount';
import type { Phrase } from '@/foundation/i18n/texts';
import { onForeground } from '@/platform/device/appState';
import { onAppLink } from '@/platform/links/appLinks';

const POLL_INTERVAL_MS = 2000;
const BINDING_TIMEOUT_MS = 120_000;

export type XBindOutcome = { isBound: true } | { isBound: false; why: Phrase };

/** Reads the link by which X returns to the app; undefined for every other link. */
function parseXAuthReturn(link: string): { failed?: Phrase } | undefined {
  const match = /^vorna:\/\/auth\/x\/?(?:\?(.*))?$/i.exec(link.trim());
  if (!match) return undefined;
  const fields = new URLSearchParams(match[1]);
  if (fields.get('status') !== 'error') return {};
  const reason = fields.get('reason')?.trim() ?? '';
  if (/redirect\s*uri/i.test(reason)) {
    return { failed: 'taskCenter.newbie.xBindRedirectUriMismatch' };
  }
  return { failed: reason ? () => reason : 'assets.loadFailed' };
}

/** Waits until the X account is bound, X refuses, or the time is over. Returns a function that stops it. */
export function awaitXBinding(onOutcome: (outcome: XBindOutcome) => void): () => void {
  const ends: (() => void)[] = [];
  let isOver = false;
  const stop = () => {
    isOver = true;
    ends.forEach((end) => end());
  };
  const finish = (outcome: XBindOutcome) => {
    if (isOver) return;
    stop();
    onOutcome(outcome);
  };
  const checkXBinding = () =>
    void getTaskCenterXBinding().then(
      ({ bound }) => bound && finish({ isBound: true }),
      // A failed check is repeated.
      () => undefined,
    );
  const onAuthReturn = (link: string) => {
    const answer = parseXAuthReturn(link);
    if (answer?.failed) finish({ isBound: false, why: answer.failed });
    else if (answer) checkXBinding();
  };
  const pollTimer = setInterval(checkXBinding, POLL_INTERVAL_MS);
  const end = setTimeout(
    () => finish({ isBound: false, why: 'taskCenter.newbie.xBindTimeout' }),
    BINDING_TIMEOUT_MS,
  );
  ends.push(
    () => clearInterval(pollTimer),
    () => clearTimeout(end),
    onForeground(checkXBinding),
    onAppLink(onAuthReturn),
  );
  return stop;
}
