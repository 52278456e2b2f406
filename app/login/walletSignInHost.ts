import type { LoginMethod } from '@/foundation/session/session.types';
import type { PageHook } from './pageScripts';

export interface SignedWalletMessage {
  walletAddress: string;
  signature: string;
  message: string;
}

/** What the sign-ins through a wallet app need of the login screen. */
export interface WalletAppSignInHost {
  isBusy(): boolean;
  setBusy(busy: boolean): void;
  callPage(hook: PageHook): void;
  showError(method: LoginMethod, error: unknown): void;
  showAlert(alert: { title: string; message: string }): void;
  showDenied(error: unknown): boolean;
  /** Proves the signature to the server and enters the app. */
  signIn(signed: SignedWalletMessage, method: 'okx' | 'tokenpocket' | 'binance'): Promise<void>;
}
