import type { LoginMethod } from '@/foundation/session/session.types';
import type { WalletBindSource } from '@/wallet/core/activeWallet';
import type { SigningPreferences } from './signingPreferences';

/** The kind of wallet that signs a payment. "unknown" tries one after another. */
export type SigningChannel = WalletBindSource | 'unknown';

export interface ChannelFacts {
  walletBindSource: WalletBindSource | null;
  loginMethod: LoginMethod;
  preferences: SigningPreferences;
  /** The phone holds the key of this wallet. */
  hasImportedPrivateKey: boolean;
  /** OKX has last proved this address. */
  isOkxAddress: boolean;
}

/** The order of these rules is the behaviour. */
export function chooseSigningChannel(facts: ChannelFacts): SigningChannel {
  const { walletBindSource, loginMethod, hasImportedPrivateKey, isOkxAddress } = facts;
  const { method, bindSource } = facts.preferences;
  if (walletBindSource) return walletBindSource;
  if (bindSource === 'okx' || method === 'okx') return 'okx';
  if (bindSource === 'tokenpocket' || bindSource === 'binance') return bindSource;
  if (bindSource === 'web3auth' || method === 'web3auth') return 'web3auth';
  if (hasImportedPrivateKey) return 'web3auth';
  if (isOkxAddress || loginMethod === 'okx') return 'okx';
  return loginMethod === 'walletconnect' ? 'walletconnect' : 'unknown';
}

const WEB_LOGINS: readonly LoginMethod[] = ['email', 'google', 'webview'];

/** Whether a wallet of unknown origin is to be remembered as one of OKX. */
export const isOkxWallet = ({
  loginMethod,
  hasImportedPrivateKey,
  isOkxAddress,
  ...facts
}: ChannelFacts) =>
  !facts.walletBindSource &&
  !hasImportedPrivateKey &&
  !WEB_LOGINS.includes(loginMethod) &&
  (loginMethod === 'okx' || isOkxAddress);
