import { confirmTransfer, ingestTransfer } from '@/foundation/api/wallet';
import { errorReason } from '@/foundation/errors/errorReason';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { dropUntold, keepUntold, untoldTransfersOf, type SentTransfer } from './untoldTransfers';

/** Fails with the reason "notBegun" where it is worth another try. */
type TellPeer = (transfer: SentTransfer) => Promise<void>;
let tellPeer: TellPeer | undefined;

/** The chat's card about a transfer belongs to a room above this one. */
export function onTransferSent(tell: TellPeer): undefined {
  tellPeer = tell;
}

const warn = (step: string) => (error: unknown) =>
  console.warn(`[wallet] transfer: ${step} failed:`, String(error));

/** False as long as the chat has nothing of it; a message that has failed there is the chat's to send again. */
async function isCardBegun(sent: SentTransfer): Promise<boolean> {
  try {
    if (sent.peerUserId) await tellPeer?.(sent);
  } catch (error) {
    warn('chat card')(error);
    if (errorReason(error) === 'notBegun') return false;
    showToast({ type: 'error', text1: t('assets.transferChatNotifyFailed') });
  }
  return true;
}

const tellAll = singleFlight(
  async (sent: SentTransfer) => {
    const { userId, from, chainId, toAddress, amount, symbol, tokenAddress, txHash } = sent;
    // Once they have signed out, nobody else's session may speak for them.
    const isOwn = () => currentAuthRef.current?.im.userId === userId;
    if (!isOwn()) return;
    const names = { from, fromAddress: from, toAddress, chainId, txHash };
    const record = { ...names, amount, symbol, ...(tokenAddress && { tokenAddress }) };
    await ingestTransfer(record).catch(warn('report'));
    if (!isOwn() || !(await isCardBegun(sent))) return;
    await dropUntold(sent).catch(warn('note'));
    await confirmTransfer(txHash, chainId).catch(() => undefined);
    await queryClient.invalidateQueries({ queryKey: ['wallet'] });
  },
  ({ txHash }) => txHash,
);

/**
 * Tells everybody of a payment that is made; what fails from here on changes nothing about that. Resolves
 * once it is noted, so that whoever has closed the app by then is told for at its next start.
 */
export async function reportTransfer(sent: SentTransfer): Promise<void> {
  await keepUntold(sent).catch(warn('note'));
  void tellAll(sent);
}

/** Tells what an earlier run of the app had no time for. */
export async function resumeReports(): Promise<void> {
  const userId = currentAuthRef.current?.im.userId;
  for (const sent of userId ? await untoldTransfersOf(userId) : []) await tellAll(sent);
}
