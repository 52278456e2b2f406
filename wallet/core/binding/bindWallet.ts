import { walletRequestNonce } from '@/foundation/api/account/signIn';
import { getUserCenterAppName } from '@/foundation/config/appConfig';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import { randomHex } from '@/platform/device/random';
import { OTHER_DEVICE } from '@/platform/wallets/sessionWallets.types';
import type { WalletBindSource } from '@/wallet/core/activeWallet';
import { toBase64 } from '@/wallet/core/handoff/bridgePages';
import { cancelHandoffs, handOffToWallet } from '@/wallet/core/handoff/handoffs';
import type { AddressProof, WalletApp } from '@/wallet/core/handoff/walletCallbackUrls';
import { WALLET_APPS, walletBridgeUrl } from '@/wallet/core/handoff/walletApps';
import { setOkxConnectedAddress } from '@/wallet/core/signing/okxAddress';
import { WalletError } from '@/wallet/core/walletError';
import {
  BINANCE_WALLET_CONNECT_ID,
  cancelWalletConnection,
  connectWallet,
} from '@/wallet/core/walletSession';
import { bindWalletFromProof } from './bindWalletFromProof';
import { clearPendingBinding, forgetPendingBinding, storePendingBinding } from './pendingBinding';

/** The wallets that can be added to an account; "elsewhere" is any on another device. */
export type BindableWallet = 'okx' | 'tokenpocket' | 'binance' | 'elsewhere';

async function proofFromApp(
  app: WalletApp,
  page: (state: string) => string,
  expectedAddress?: string,
  state?: string,
): Promise<AddressProof> {
  const answer = await handOffToWallet({ app, kind: 'bind', state, expectedAddress, page });
  if (answer.type !== 'proved') throw new WalletError('bindFailed');
  return answer;
}

/** Asks OKX which wallet it uses at the moment, without a signature. */
export async function waitForOkxConnect(expectedAddress?: string): Promise<string> {
  const page = (state: string) =>
    walletBridgeUrl('okx', 'okx-wallet-bind-bridge', { state, connectOnly: '1', expectedAddress });
  const answer = await handOffToWallet({ app: 'okx', kind: 'connect', expectedAddress, page });
  if (answer.type !== 'connected') throw new WalletError('okxInvalidReturn');
  await setOkxConnectedAddress(answer.walletAddress);
  return answer.walletAddress;
}

/** Has OKX sign a text with the wallet that is named, on any chain that it knows. */
export async function waitForOkxPersonalSign(
  walletAddress: string,
  message: string,
  chain: 'evm' | 'solana' = 'evm',
  state?: string,
): Promise<AddressProof> {
  const proof = await proofFromApp(
    'okx',
    (state) =>
      walletBridgeUrl('okx', 'okx-wallet-bind-bridge', {
        state,
        signOnly: '1',
        walletAddress,
        signMessageB64: toBase64(message),
        chain,
      }),
    walletAddress,
    state,
  );
  // The text as it was asked for: the link may have changed its encoding.
  return { ...proof, message };
}

async function proveAddress(
  wallet: BindableWallet,
  address: string,
  state: string,
): Promise<AddressProof> {
  const appName = getUserCenterAppName();
  switch (wallet) {
    case 'okx': {
      if (address) {
        const message = await walletRequestNonce(address, 'bind');
        return waitForOkxPersonalSign(address, message, 'evm', state);
      }
      const page = (state: string) =>
        walletBridgeUrl('okx', 'okx-wallet-bind-bridge', { state, appName });
      return proofFromApp('okx', page, undefined, state);
    }
    case 'tokenpocket': {
      const page = (state: string) =>
        walletBridgeUrl('tp', 'wallet-browser-bind', {
          wallet: 'tp',
          state,
          appName,
          expectedAddress: address || undefined,
        });
      return proofFromApp('tp', page, address || undefined, state);
    }
    case 'binance':
    case 'elsewhere': {
      const walletId = wallet === 'binance' ? BINANCE_WALLET_CONNECT_ID : OTHER_DEVICE;
      const { walletAddress, signMessage } = await connectWallet({ walletId });
      const message = await walletRequestNonce(walletAddress, 'bind');
      return { walletAddress, message, signature: await signMessage(message) };
    }
  }
}

const SOURCES: Record<BindableWallet, WalletBindSource> = {
  okx: WALLET_APPS.okx.bindSource,
  tokenpocket: WALLET_APPS.tp.bindSource,
  binance: 'walletconnect',
  elsewhere: 'walletconnect',
};

/**
 * Adds a wallet to the account: its owner signs a text, the server checks it, and the wallet can then pay. Fails with a
 * reason; "cancelled" needs no message.
 */
export async function bindWallet(
  wallet: BindableWallet,
  address: string,
  isWanted: () => boolean,
  /** Once the wallet has signed. */
  onProved?: () => void,
): Promise<string> {
  const userId = myId();
  const isHere = whileSignedIn();
  if (!userId) throw new WalletError('cancelled');
  const [state, bindSource, asked] = [randomHex(16), SOURCES[wallet], address.trim()];
  await storePendingBinding({ state, userId, bindSource, ...(asked && { address: asked }) });
  try {
    const proof = await proveAddress(wallet, asked, state);
    await forgetPendingBinding(state);
    // The user may have signed out or cancelled meanwhile; some wallets sign all the same.
    if (!isHere() || !isWanted()) throw new WalletError('cancelled');
    onProved?.();
    await bindWalletFromProof(proof, bindSource);
    return proof.walletAddress;
  } finally {
    await clearPendingBinding(state);
  }
}

/** Stops adding a wallet, for a page that is closed or a user who changes their mind. */
export function cancelBinding(): void {
  cancelHandoffs((kind) => kind === 'bind');
  cancelWalletConnection();
}
