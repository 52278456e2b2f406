import { confirmTransfer, ingestTransfer } from '@/foundation/api/wallet';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { TransferRecoveryInfo } from '../signing/signing.types';

interface SentTransfer extends TransferRecoveryInfo {
  txHash: string;
  /** Who has paid. */
  userId: string;
}
type TellPeer = (transfer: SentTransfer) => Promise<void>;
let tellPeer: TellPeer | undefined;

/** The chat's card about a transfer belongs to a room above this one. */
export function onTransferSent(tell: TellPeer): void {
  tellPeer = tell;
}

/** Tells everybody of a payment that is made; what fails from here on changes nothing about that. */
export async function reportTransfer(transfer: SentTransfer): Promise<void> {
  const { from, chainId, toAddress, amount, symbol, tokenAddress, txHash } = transfer;
  // Once they have signed out, nobody else's session may speak for them.
  const isOwn = () => currentAuthRef.current?.im.userId === transfer.userId;
  if (!isOwn()) return;
  const token = currentAuthRef.current?.accessToken ?? '';
  const names = { from, fromAddress: from, toAddress, chainId, txHash };
  const warn = (step: string) => (error: unknown) =>
    console.warn(`[wallet] transfer: ${step} failed:`, String(error));
  const record = { ...names, amount, symbol, ...(tokenAddress && { tokenAddress }) };
  await ingestTransfer(token, record).catch(warn('report'));
  if (transfer.peerUserId && isOwn()) await tellPeer?.(transfer).catch(warn('chat card'));
  await confirmTransfer(token, txHash, chainId).catch(() => undefined);
  await queryClient.invalidateQueries({ queryKey: ['wallet'] });
}
