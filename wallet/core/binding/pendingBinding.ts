import * as z from 'zod/mini';
import { t } from '@/foundation/i18n/texts';
import { count, filledText, id } from '@/foundation/schemas/schemas';
import { myId } from '@/foundation/session/perAccount';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { succeeds } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isSameAddress, WALLET_BIND_SOURCES } from '@/wallet/core/activeWallet';
import { buildWalletAddressMismatchError } from '@/wallet/core/addressMismatch';
import { HANDOFF_LIFETIME_MS } from '@/wallet/core/handoff/handoff';
import type { AddressProof } from '@/wallet/core/handoff/walletCallbackUrls';
import { WalletError } from '@/wallet/core/walletError';
import { bindWalletFromProof } from './bindWalletFromProof';

const proof = z.object({ walletAddress: filledText, signature: filledText, message: filledText });
const binding = z.object({
  state: id,
  createdAt: count,
  /** The account that gets the wallet. */
  userId: id,
  bindSource: z.enum(WALLET_BIND_SOURCES),
  /** The address that was asked for; any wallet may answer when left out. */
  address: z.optional(filledText),
  /** The wallet's signature, until the server has it. */
  proof: z.optional(proof),
  /** Nobody waits for the approval any more. The record stays, since it says whose it was. */
  isOver: z.optional(z.boolean()),
});
type Binding = z.infer<typeof binding>;

/** A wallet that is being added, so that its approval counts also when the app was closed meanwhile. */
const record = deviceRecord('vorna_pending_wallet_binding', recordBy<Binding>(binding));

export const storePendingBinding = (
  expected: Omit<Binding, 'createdAt' | 'proof' | 'isOver'>,
): Promise<void> => record.write({ ...expected, createdAt: Date.now() });

/** Once the user has cancelled, or the wallet has refused. */
export const clearPendingBinding = (state: string): Promise<void> =>
  record.update((known) => (known?.state === state ? { ...known, isOver: true } : known));

/** Once the binding page has its proof, which may come again by a second tap in the wallet: that one says nothing new. */
export const forgetPendingBinding = (state: string): Promise<void> =>
  record.update((known) => (known?.state === state ? undefined : known));

/** Adds a wallet whose approval came after its page was gone, and tells the user whether it worked. */
export async function resumePendingBinding(): Promise<void> {
  const known = await record.read();
  if (!known?.proof || known.isOver || known.userId !== myId()) return;
  await record.remove();
  const { address, bindSource, createdAt, proof: given } = known;
  const bind = async () => {
    if (Date.now() - createdAt > HANDOFF_LIFETIME_MS) throw new WalletError('bindExpired');
    if (address && !isSameAddress(address, given.walletAddress)) {
      throw buildWalletAddressMismatchError({
        bound: address,
        active: given.walletAddress,
        isBinding: true,
      });
    }
    await bindWalletFromProof(given, bindSource);
  };
  if (!(await succeeds(bind, 'walletError.bindFailed'))) return;
  showToast({ type: 'success', text1: t('wallet.importSuccess') });
}

/** Takes an approval that came after its page was gone. It comes only once, so it is stored before anything else. */
export async function takeLateProof(state: string, given: AddressProof): Promise<void> {
  let isAwaited = false;
  let owner: string | undefined;
  await record.update((known) => {
    owner = known?.userId;
    isAwaited = known?.state === state && !known.isOver;
    return known && isAwaited ? { ...known, proof: given } : known;
  });
  if (isAwaited) return resumePendingBinding();
  // The user has left the page and approved all the same: without this they would believe that the wallet was added.
  if (owner && owner === myId()) showToast({ type: 'info', text1: t('wallet.approvedTooLate') });
}
