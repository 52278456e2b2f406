import type { TextKey } from '@/foundation/i18n/texts';
import type { LoginMethod } from '@/foundation/session/session.types';

/** The sign-in provider's own status words, the same on every platform door. */
export const GOOGLE_STATUS = {
  cancelled: 'SIGN_IN_CANCELLED',
  inProgress: 'IN_PROGRESS',
  noPlayServices: 'PLAY_SERVICES_NOT_AVAILABLE',
  developerError: '10',
} as const;

export const APPLE_SIGN_IN_CANCELED_CODE = 'ERR_APPLE_SIGN_IN_CANCELED';

export interface LoginErrorAlert {
  title: string;
  /** Text keys in the order in which they are joined, or a ready text. */
  text: LoginErrorText[];
}

type PlainKey = Exclude<
  Extract<TextKey, `loginError.${string}`>,
  | 'loginError.errorDetails'
  | 'loginError.serverReturned'
  | 'loginError.codeSuffix'
  | 'loginError.walletGeneric'
>;

export type LoginErrorText =
  | { key: PlainKey }
  | { key: 'loginError.errorDetails' | 'loginError.serverReturned'; message: string }
  | { key: 'loginError.codeSuffix'; code: string }
  | { plain: string };

const UNREACHABLE = /无法连接服务器|network request failed|failed to fetch/i;

function codeOf(error: unknown): string {
  const code = typeof error === 'object' && error !== null && 'code' in error ? error.code : '';
  return typeof code === 'string' || typeof code === 'number' ? String(code) : '';
}

export function loginErrorMessage(error: unknown): string {
  if (error instanceof Error) return error.message;
  return typeof error === 'string' ? error : '';
}

export function isAppleSignInCanceled(error: unknown): boolean {
  return (
    codeOf(error) === APPLE_SIGN_IN_CANCELED_CODE || /cancel|取消/i.test(loginErrorMessage(error))
  );
}

/** The alert that explains a failed sign-in; none when the user gave up on purpose. */
export function loginErrorAlert(method: LoginMethod, error: unknown): LoginErrorAlert | undefined {
  const code = codeOf(error);
  const message = loginErrorMessage(error);
  const hasDetails = message !== '' && message !== 'unknown';
  const details: LoginErrorText[] = hasDetails ? [{ key: 'loginError.errorDetails', message }] : [];
  const suffix: LoginErrorText[] =
    code && code !== '0' ? [{ plain: ' ' }, { key: 'loginError.codeSuffix', code }] : [];

  switch (method) {
    case 'walletconnect': {
      if (/cancel|reject/i.test(message)) return undefined;
      const isNetwork =
        /failed to publish|relay|websocket|network|fetch failed|timeout|econn|enotfound/i.test(
          message,
        );
      const key = isNetwork ? 'loginError.walletconnectNetwork' : 'loginError.walletconnectGeneric';
      return { title: 'WalletConnect', text: [{ key }] };
    }
    case 'google': {
      const alert = (...text: LoginErrorText[]): LoginErrorAlert => ({ title: 'Google', text });
      if (code === GOOGLE_STATUS.cancelled || code === GOOGLE_STATUS.inProgress) return undefined;
      if (code === GOOGLE_STATUS.developerError || /developer_error/i.test(message)) {
        return alert({ key: 'loginError.googleDeveloper' }, ...suffix);
      }
      if (code === '401') {
        const server: LoginErrorText[] = hasDetails
          ? [{ key: 'loginError.serverReturned', message }]
          : [];
        return alert({ key: 'loginError.googleDenied401' }, ...server, ...suffix);
      }
      if (code === '0' || UNREACHABLE.test(message)) {
        return alert({ key: 'loginError.googleServerUnreachable' }, ...details);
      }
      if (code === GOOGLE_STATUS.noPlayServices) {
        return alert({ key: 'loginError.googleNoPlayServices' }, ...suffix);
      }
      const isOwnCode = message === 'google-sign-in-failed' || message === 'google-no-id-token';
      const isTokenMissing = /google-no-id-token|未返回 idtoken/i.test(message);
      const key = isTokenMissing ? 'loginError.googleNoIdToken' : 'loginError.googleGeneric';
      return alert({ key }, ...(isOwnCode ? [] : details), ...suffix);
    }
    case 'apple': {
      const alert = (key: PlainKey): LoginErrorAlert => ({
        title: 'Apple',
        text: [{ key }, ...details],
      });
      if (isAppleSignInCanceled(error)) return undefined;
      if (code === '409') return alert('loginError.appleEmailLinked');
      if (code === '401') {
        const isUnset = /not configured/i.test(message);
        return alert(
          isUnset ? 'loginError.appleNotConfigured' : 'loginError.appleInvalidCredential',
        );
      }
      if (code === '0' || UNREACHABLE.test(message) || /timeout/i.test(message)) {
        return alert('loginError.appleServerUnreachable');
      }
      return alert('loginError.appleGeneric');
    }
    case 'okx': {
      if (/cancel|已取消|用户取消|用户拒绝/i.test(message)) return undefined;
      const known = {
        invalid_callback: 'loginError.okxInvalidCallback',
        sign_failed: 'loginError.okxSignFailed',
        no_okx_provider: 'loginError.okxNoProvider',
      } as const;
      if (message in known) {
        return { title: 'OKX', text: [{ key: known[message as keyof typeof known] }] };
      }
      return {
        title: 'OKX',
        text: [hasDetails ? { plain: message } : { key: 'loginError.okxGeneric' }],
      };
    }
    default:
      return undefined;
  }
}
