/** A wallet that answers requests for as long as its session lasts. */
export interface WalletSession {
  /**
   * As EIP-1193 has it; a refusal by the user carries the code 4001. `onAsked` is told before the wallet is, with the
   * name by which `LateAnswer` knows the request, where it has one.
   */
  request(
    method: string,
    params: readonly unknown[],
    chainId?: number,
    onAsked?: (request?: string) => void,
  ): Promise<unknown>;
  /** The networks that it was opened for; left out where the wallet takes any that it knows. */
  chainIds?: readonly number[];
  /** Whether the wallet is on another device, so that nothing opens on this one when it is asked. */
  isElsewhere?(): Promise<boolean>;
  /** Hears which accounts are in use from now on; none once the wallet has ended the session. */
  onAccounts?(listener: (accounts: readonly string[]) => void): void;
  end(): Promise<void>;
}

/** What a wallet on another device scans to connect. */
export interface WalletCode {
  text: string;
  /** Gives the code to any wallet app of this device instead; false where none takes it. */
  openHere?(): Promise<boolean>;
}

export interface SessionWallet {
  /** Left out for any wallet on another device. */
  name?: string;
  brand?: 'okx' | 'tokenpocket' | 'binance';
  /** Reached over a relay. That takes a while, and may need a code. */
  isRelayed?: boolean;
  /** The accounts that the wallet shows this app without a question; left out where it always asks. */
  accounts?(): Promise<readonly string[]>;
  /** Asks the wallet only if it is still wanted once the way to it is open. */
  connect(showCode: (code: WalletCode) => void, isWanted: () => boolean): Promise<WalletSession>;
}

/** In place of a wallet's id: any wallet on another device. */
export const OTHER_DEVICE = 'other-device';

export interface SessionWalletSettings {
  /** The wallet's id in the public registry, or `OTHER_DEVICE`; left out where the user may choose any. */
  walletId?: string;
  /** Where the pages of this build stand. */
  webBase: string;
  /** The networks on which users can pay; a wallet takes the ones that it knows. */
  chainIds: readonly number[];
}

/** The wallets that can be reached by a session on this device. */
export type FindSessionWallets = (settings: SessionWalletSettings) => Promise<SessionWallet[]>;

/** The session of an earlier run of the app, where the device has kept one. */
export type ResumeSession = (webBase: string) => Promise<WalletSession | undefined>;

/** Waits for a wallet's answer to a request of an earlier run of the app. */
export type LateAnswer = (webBase: string, request: string) => Promise<unknown>;
