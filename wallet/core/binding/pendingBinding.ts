import * as z from 'zod/mini';
import { t } from '@/foundation/i18n/texts';
import { count, filledText, id } from '@/foundation/schemas/schemas';
import { myId } from '@/foundation/session/perAccount';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { succeeds } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isSameAddress, WALLET_BIND_SOURCES } from '../activeWallet';
import { buildWalletAddressMismatchError } from '../addressMismatch';
import { HANDOFF_LIFETIME_MS } from '../handoff/handoff';
import type { AddressProof } from '../handoff/walletCallbackUrls';
import { WalletError } from '../walletError';
import { bindWalletFromProof } from './bindWalletFromProof';

const proof = z.object({ walletAddress: filledText, signature: filledText, message: filledText });
const binding = z.object({
  state: id,
  createdAt: count,
  /** Whose account gets the wallet. */
  userId: id,
  bindSource: z.enum(WALLET_BIND_SOURCES),
  /** The one that was asked for; any where it is left out. */
  address: z.optional(filledText),
  /** What the wallet has answered, until the account has it. */
  proof: z.optional(proof),
});
type Binding = z.infer<typeof binding>;

/** A wallet that is being added, so that its approval counts also when the app was closed meanwhile. */
const record = deviceRecord('vorna_pending_wallet_binding', recordBy<Binding>(binding));

export const storePendingBinding = (
  expected: Omit<Binding, 'createdAt' | 'proof'>,
): Promise<void> => record.write({ ...expected, createdAt: Date.now() });

/** Once its page has the answer, or nobody wants it any more. */
export const clearPendingBinding = (state: string): Promise<void> =>
  record.update((known) => (known?.state === state ? undefined : known));

/** Adds the wallet whose approval has come without its page, and says so, or why not. */
export async function resumePendingBinding(): Promise<void> {
  const known = await record.read();
  if (!known?.proof || known.userId !== myId()) return;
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

/** An approval that came without its page. It comes once: it is kept before anything else. */
export async function takeLateProof(state: string, given: AddressProof): Promise<void> {
  let isKnown = false;
  await record.update((known) => {
    isKnown = known?.state === state;
    return known && isKnown ? { ...known, proof: given } : known;
  });
  if (isKnown) return resumePendingBinding();
  // Its page was left: whoever has approved must not believe that the wallet is there.
  if (myId()) showToast({ type: 'info', text1: t('wallet.approvedTooLate') });
}
