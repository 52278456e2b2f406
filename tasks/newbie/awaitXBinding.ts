import { getTaskCenterXBinding } from '@/foundation/api/taskCenter/xAccount';
import type { Phrase } from '@/foundation/i18n/texts';
import { onForeground } from '@/platform/device/appState';
import { onAppLink } from '@/platform/links/appLinks';

const CHECK_MS = 2000;
const PATIENCE_MS = 120_000;

export type XOutcome = { isBound: true } | { isBound: false; why: Phrase };

/** What the link says by which X sends people back; undefined for every other link. */
function readXReturn(link: string): { failed?: Phrase } | undefined {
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

/** Waits until the account is bound, X says no, or nothing has happened for long. Gives the way to stop. */
export function awaitXBinding(tell: (outcome: XOutcome) => void): () => void {
  const ends: (() => void)[] = [];
  let isOver = false;
  const stop = () => {
    isOver = true;
    ends.forEach((end) => end());
  };
  const finish = (outcome: XOutcome) => {
    if (isOver) return;
    stop();
    tell(outcome);
  };
  const check = () =>
    void getTaskCenterXBinding().then(
      ({ bound }) => bound && finish({ isBound: true }),
      // The next look may find out more.
      () => undefined,
    );
  const hear = (link: string) => {
    const answer = readXReturn(link);
    if (answer?.failed) finish({ isBound: false, why: answer.failed });
    else if (answer) check();
  };
  const looks = setInterval(check, CHECK_MS);
  const end = setTimeout(
    () => finish({ isBound: false, why: 'taskCenter.newbie.xBindTimeout' }),
    PATIENCE_MS,
  );
  ends.push(
    () => clearInterval(looks),
    () => clearTimeout(end),
    onForeground(check),
    onAppLink(hear),
  );
  return stop;
}
