export const LOGIN_METHODS = [
  'email',
  'google',
  'apple',
  'webview',
  'walletconnect',
  'okx',
  'tokenpocket',
  'binance',
] as const;
export type LoginMethod = (typeof LOGIN_METHODS)[number];

export interface AuthWallet {
  id: number;
  chainType: 'evm' | 'solana';
  /** As the server gives it. */
  walletAddress: string;
  isPrimary: boolean;
  bindSource?: string;
  web3authVerifier?: string;
}

/** The signed-in user. Members that the server did not name are missing, not undefined. */
export interface AuthUser {
  id?: string | number;
  imUserId?: string | number;
  name?: string;
  email?: string;
  walletAddress: string | null;
  walletBindSource: string | null;
  web3authVerifier: string | null;
  wallets: AuthWallet[];
  profileImage?: string;
  vornaId: string | null;
  description: string | null;
  gender: string | null;
  region: string | null;
  modifyCount: number | null;
  nextModifyAvailableAt: string | null;
}

/** The three together name one session of the chat service. */
export interface ImCredentials {
  sdkAppId: number;
  userId: string;
  userSig: string;
}

export interface AuthData {
  user: AuthUser;
  im: ImCredentials;
  accessToken: string;
  loginMethod: LoginMethod;
  /** Only for the sign-in that made the account; never stored. */
  isNewUser?: boolean;
  /** The EVM wallet that pays and signs. */
  selectedWalletAddress?: string | null;
}

export const sessionKeyOf = ({ sdkAppId, userId, userSig }: ImCredentials) =>
  `${sdkAppId}:${userId}:${userSig}`;

/** The name under which this user's records are stored on the device. */
export function authUserScope(auth: AuthData | null): string | undefined {
  return String(auth?.user.id ?? '').trim() || auth?.im.userId.trim() || undefined;
}
