import { getAuthMe } from '@/foundation/api/authMe';
import { bindWalletAddress, walletRequestNonce } from '@/foundation/api/userCentre';
import { getUserCenterAppName } from '@/foundation/config/appConfig';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef, isCurrentSession } from '@/foundation/session/currentAuthRef';
import { sessionStore, setAuth, setSelectedWalletAddress } from '@/foundation/session/sessionStore';
import type { WalletBindSource } from '../activeWallet';
import { toBase64 } from '../handoff/bridgePages';
import { cancelHandoffs, handOff } from '../handoff/handoffs';
import type { AddressProof, WalletApp } from '../handoff/returnLinks';
import { WALLET_APPS, walletPage } from '../handoff/walletApps';
import { setOkxConnectedAddress } from '../signing/okxAddress';
import { WalletError } from '../walletError';
import { BINANCE_WALLET_CONNECT_ID, cancelConnecting, connectWallet } from '../walletSession';

/** The wallets that can be added to an account. */
export type BindableWallet = 'okx' | 'tokenpocket' | 'binance';

async function proofFromApp(
  app: WalletApp,
  page: (state: string) => string,
  expectedAddress?: string,
): Promise<AddressProof> {
  const answer = await handOff({ app, kind: 'bind', expectedAddress, page });
  if (answer.type !== 'proved') throw new WalletError('bindFailed');
  return answer;
}

/** Asks OKX which wallet it uses at the moment, without a signature. */
export async function connectOkx(expectedAddress?: string): Promise<string> {
  const page = (state: string) =>
    walletPage('okx', 'okx-wallet-bind-bridge', { state, connectOnly: '1', expectedAddress });
  const answer = await handOff({ app: 'okx', kind: 'connect', expectedAddress, page });
  if (answer.type !== 'connected') throw new WalletError('okxInvalidReturn');
  await setOkxConnectedAddress(answer.walletAddress);
  return answer.walletAddress;
}

/** Has OKX sign a text with the wallet that is named, on any chain that it knows. */
export async function signMessageInOkx(
  walletAddress: string,
  message: string,
  chain: 'evm' | 'solana' = 'evm',
): Promise<AddressProof> {
  const proof = await proofFromApp(
    'okx',
    (state) =>
      walletPage('okx', 'okx-wallet-bind-bridge', {
        state,
        signOnly: '1',
        walletAddress,
        signMessageB64: toBase64(message),
        chain,
      }),
    walletAddress,
  );
  // What was signed is what was asked for, however the link has written it.
  return { ...proof, message };
}

async function prove(wallet: BindableWallet, address?: string): Promise<AddressProof> {
  const appName = getUserCenterAppName();
  switch (wallet) {
    case 'okx': {
      if (address) {
        const message = await walletRequestNonce(address, 'bind');
        return signMessageInOkx(address, message);
      }
      const page = (state: string) =>
        walletPage('okx', 'okx-wallet-bind-bridge', { state, appName });
      return proofFromApp('okx', page);
    }
    case 'tokenpocket': {
      const page = (state: string) =>
        walletPage('tp', 'wallet-browser-bind', {
          wallet: 'tp',
          state,
          appName,
          expectedAddress: address,
        });
      return proofFromApp('tp', page, address);
    }
    case 'binance': {
      const { walletAddress, signMessage } = await connectWallet(BINANCE_WALLET_CONNECT_ID);
      const message = await walletRequestNonce(walletAddress, 'bind');
      return { walletAddress, message, signature: await signMessage(message) };
    }
  }
}

const SOURCES: Record<BindableWallet, WalletBindSource> = {
  okx: WALLET_APPS.okx.bindSource,
  tokenpocket: WALLET_APPS.tp.bindSource,
  binance: 'walletconnect',
};

const readings = latestOnly();

/** Reads the account's wallets again, for the session in hand. Only the newest reading counts. */
export async function refreshWallets(): Promise<void> {
  const session = currentAuthRef.current;
  if (!session) return;
  const isNewest = readings.begin();
  const fresh = await getAuthMe();
  const { auth } = sessionStore.get();
  if (auth && isNewest() && isCurrentSession(session.im))
    setAuth({ ...auth, user: { ...auth.user, ...fresh } });
}

/**
 * Adds a wallet to the account: its owner signs a text, the server checks it, and the wallet then pays. Fails
 * with a reason; a cancelled one needs no words.
 */
export async function bindWallet(
  wallet: BindableWallet,
  address: string,
  isWanted: () => boolean,
): Promise<string> {
  const session = currentAuthRef.current;
  const { walletAddress, signature, message } = await prove(wallet, address.trim());
  // Signed out meanwhile: the wallet belongs to whoever began. And some wallets sign after all.
  if (!session || !isCurrentSession(session.im) || !isWanted()) throw new WalletError('cancelled');
  if (wallet === 'okx') await setOkxConnectedAddress(walletAddress);
  const bindSource = SOURCES[wallet];
  await bindWalletAddress({ walletAddress, signature, message, bindSource });
  await refreshWallets();
  setSelectedWalletAddress(walletAddress);
  await queryClient.invalidateQueries({ queryKey: ['wallet'] });
  return walletAddress;
}

/** For a page that is closed, or a user who changes their mind. */
export function cancelBinding(): void {
  cancelHandoffs((kind) => kind === 'bind');
  cancelConnecting();
}
