import { asFilledText } from '@/foundation/api/records';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { isTransactionHash } from '@/foundation/api/wallet/tokens';
import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { queryClient } from '@/foundation/query/queryClient';
import { createAccountStore } from '@/foundation/session/perAccount';
import { readTransaction, type Hex } from '@/platform/wallets/evm';
import { lateAnswer } from '@/platform/wallets/relayWallets';
import { buildWalletAddressMismatchError } from '@/wallet/core/addressMismatch';
import { isSameAddress } from '@/wallet/core/activeWallet';
import {
  isChainNotAdded,
  isWalletUserRejected,
  walletErrorMessage,
  WalletError,
  WalletSignResultUnknown,
} from '@/wallet/core/walletError';
import {
  connectedWallet,
  connectWallet,
  disconnectWallet,
  type ConnectedWallet,
} from '@/wallet/core/walletSession';
import type { SignTransactionContext } from './signing.types';
import { buildSignTxParams } from './transactionChecks';

async function switchWalletChain(wallet: ConnectedWallet, id: number): Promise<void> {
  const chainId = `0x${id.toString(16)}`;
  const change = () => wallet.request('wallet_switchEthereumChain', [{ chainId }], id);
  const chains = await queryClient.ensureQueryData(walletChainsQuery(true));
  const chain = chains.find((one) => one.chainId === String(id));
  if (!chain) throw new WalletError('chainUnsupported', { chainId: String(id) });
  if (wallet.chainIds && !wallet.chainIds.includes(id)) {
    // The session was opened without this network; the wallet may offer it at the next try.
    await disconnectWallet();
    throw new WalletError('chainNotConnected', { name: chain.chainName });
  }
  try {
    await change().catch(async (error: unknown) => {
      if (!isChainNotAdded(error)) throw error;
      const { chainName, nativeSymbol: symbol, rpcUrls, explorerUrl } = chain;
      const details = {
        chainId,
        chainName,
        nativeCurrency: { name: symbol, symbol, decimals: 18 },
        rpcUrls,
        ...(explorerUrl && { blockExplorerUrls: [explorerUrl] }),
      };
      await wallet.request('wallet_addEthereumChain', [details]);
      await change();
    });
  } catch (error) {
    if (isWalletUserRejected(error)) throw new WalletError('cancelled');
    const details = walletErrorMessage(error);
    throw new WalletError('chainNotSwitched', { chainId: String(id), details }, error);
  }
}

/** While a payment is prepared its page may be closed: then its wallet must not open any more. */
export function throwIfCancelled({ isWanted }: Pick<SignTransactionContext, 'isWanted'>): void {
  if (isWanted?.() === false) throw new WalletError('cancelled');
}

/** Reads a wallet's answer to a payment that it was asked to send. */
async function readTransactionHash(answer: Promise<unknown>): Promise<{ txHash: string }> {
  const said = await answer.catch((error: unknown) => {
    if (isWalletUserRejected(error)) throw new WalletError('signCancelled');
    // The wallet may have sent the payment or not.
    throw new WalletSignResultUnknown('');
  });
  const txHash = asFilledText(said);
  if (!txHash || !isTransactionHash(txHash)) throw new WalletSignResultUnknown('');
  return { txHash };
}

/** Waits for the answer to a payment request of an earlier run of the app. It may never come. */
export const resumeWalletRequest = (request: string): Promise<{ txHash: string }> =>
  readTransactionHash(lateAnswer(getLegalPageBaseUrl(), request));

/** Whether a payment waits for a wallet on another device: then the payer has to look there. */
export const isAskedElsewhere = createAccountStore(false);

const questions = latestOnly();

/** For a payer who has left: the wallet may answer for long, but nobody waits for it any more. */
export function stopAskingElsewhere(): void {
  questions.cancel();
  isAskedElsewhere.set(false);
}

async function whileAskedElsewhere<T>(answer: Promise<T>): Promise<T> {
  const isNewest = questions.begin();
  isAskedElsewhere.set(true);
  try {
    return await answer;
  } finally {
    if (isNewest()) isAskedElsewhere.set(false);
  }
}

/** Has a connected wallet sign and send a payment. Without a session the user connects one first, if `mayConnect`. */
export async function sendWithWalletSession(
  rawTx: Hex,
  context: Pick<SignTransactionContext, 'expectedFrom' | 'isWanted' | 'onAsking'>,
  mayConnect: boolean,
): Promise<{ txHash: string } | undefined> {
  const { expectedFrom, onAsking } = context;
  const known = await connectedWallet();
  if (!known && !mayConnect) return undefined;
  throwIfCancelled(context);
  const wallet = known ?? (await connectWallet({ account: expectedFrom }));
  const { walletAddress: active } = wallet;
  if (!isSameAddress(active, expectedFrom)) {
    // The next try asks for an account again.
    await disconnectWallet();
    throw buildWalletAddressMismatchError({
      bound: expectedFrom,
      active,
      loginMethod: 'walletconnect',
    });
  }
  const { chainId } = readTransaction(rawTx);
  if (!chainId) throw new WalletError('missingChain');
  await switchWalletChain(wallet, chainId);
  const isElsewhere = await wallet.isElsewhere?.().catch(() => false);
  throwIfCancelled(context);
  await onAsking?.();
  const params = [buildSignTxParams(rawTx, active)];
  let isAsked = false;
  const hear = (request?: string) => {
    isAsked = true;
    const noted = request && onAsking?.(request);
    if (noted) noted.catch((error: unknown) => console.warn('[wallet] no name:', String(error)));
  };
  const answer = wallet.request('eth_sendTransaction', params, chainId, hear);
  return readTransactionHash(isElsewhere ? whileAskedElsewhere(answer) : answer).catch(
    (error: unknown) => {
      // A payment that has never reached the wallet can't be made.
      throw isAsked ? error : new WalletError('signFailed', {}, error);
    },
  );
}
