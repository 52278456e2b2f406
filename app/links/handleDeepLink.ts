import { bindPendingInviteDeepLink } from '@/app/invites/inviteLinkBinding';
import { normalizeExternalUrl } from '@/foundation/links/externalLinks';
import { savePendingInviteDeepLink } from '@/tasks/invites/inviteRecords';
import { takeWalletReturn } from '@/wallet/core/handoff/handoffs';
import { offerReplay } from './replayLinks';

/** Each takes the links that are its own; the first that does ends the way of a link. */
const handlers: ((url: string) => Promise<boolean>)[] = [
  takeWalletReturn,
  async (url) => {
    if (!(await savePendingInviteDeepLink(url))) return false;
    await bindPendingInviteDeepLink();
    return true;
  },
  async (url) => offerReplay(url),
];

/** Where every link enters that opens the app or comes while it runs. */
export async function handleVornaDeepLink(address: string): Promise<void> {
  const url = normalizeExternalUrl(address);
  if (!url) return;
  try {
    for (const handle of handlers) if (await handle(url)) return;
  } catch (error) {
    // The link may carry a signature: only its failure is told.
    console.warn('[DeepLink] not handled:', error instanceof Error ? error.message : error);
  }
}
