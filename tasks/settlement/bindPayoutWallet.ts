/*
 * Binds a Solana address for payouts in three steps: request a text for the address, have the
 * wallet sign it, and send the signature. The steps depend on each other's results and must keep
 * this order. Once the change is confirmed, the cached address is replaced, so screens that read
 * it follow.
 */
import { walletRequestNonce } from '@/foundation/api/account/signIn';
import { bindWalletAddress } from '@/foundation/api/account/wallets';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { payoutAddressQuery } from '@/foundation/api/payoutWallet';
import { AppError } from '@/foundation/errors/appError';
import { errorText } from '@/foundation/errors/errorText';
import { phraseText, type PlainTextKey } from '@/foundation/i18n/texts';
import { fetchFresh, queryClient } from '@/foundation/query/queryClient';
import { whileSignedIn } from '@/foundation/session/perAccount';
import { waitForOkxPersonalSign } from '@/wallet/core/binding/bindWallet';
import { WalletError } from '@/wallet/core/walletError';

/** Copied addresses may contain spaces and invisible characters. */
export const normalizeAddressInput = (text: string): string =>
  text.replace(/[\s\u200B-\u200D\uFEFF]/g, '');

export const isSolanaAddress = (address: string): boolean =>
  /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(address);

/** Binds a payout wallet: the user proves by a signature that it is theirs. `onStep` gets each step. */
export async function bindPayoutWallet(
  address: string,
  onStep: (step: PlainTextKey) => void,
): Promise<string> {
  // Taken before the first await, so that it stands for the account that started the binding.
  const isHere = whileSignedIn();
  onStep('taskCenter.settlement.statusRequestNonce');
  const text = await walletRequestNonce(address, 'bind', 'solana');
  onStep('taskCenter.settlement.statusAwaitOkx');
  const { signature, message } = await waitForOkxPersonalSign(address, text, 'solana');
  // Another user may have signed in before the wallet answers.
  if (!isHere()) throw new WalletError('cancelled');
  onStep('taskCenter.settlement.statusBinding');
  const signed = { walletAddress: address, signature, message, bindSource: 'okx' };
  // The second function reads the address afresh and gives true on a match, otherwise undefined.
  await confirmedChange<unknown>(
    () => bindWalletAddress({ ...signed, chainType: 'solana' }),
    async () => (await fetchFresh(payoutAddressQuery())) === address || undefined,
  );
  // Comes after the confirmation, so a failed binding leaves the cached address untouched.
  queryClient.setQueryData(payoutAddressQuery().queryKey, address);
  return address;
}

export const bindingErrorText = (error: unknown): string =>
  error instanceof AppError && error.reason === 'cancelled'
    ? phraseText('taskCenter.settlement.bindCancelled')
    : errorText(error, 'taskCenter.settlement.bindFailed');
