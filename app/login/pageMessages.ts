/** The messages of the hosted sign-in page to the app. */
export type LoginWebMessage =
  | { type: 'ready' }
  | { type: 'report'; payload: unknown }
  | { type: 'signIn'; method: 'picker' | 'walletconnect' | 'google' | 'okx' }
  | { type: 'language'; language: unknown }
  | { type: 'legal'; path: unknown }
  | { type: 'signedIn'; payload: unknown }
  | { type: 'denied'; payload: unknown }
  | { type: 'nothing' };

const SIGN_IN_METHODS = {
  NATIVE_WALLET_PICKER: 'picker',
  NATIVE_WC_LOGIN: 'walletconnect',
  NATIVE_GOOGLE_LOGIN: 'google',
  NATIVE_OKX_LOGIN: 'okx',
} as const;

/** Fails for a text that is no JSON record. */
export function readLoginWebMessage(text: string): LoginWebMessage {
  const message = JSON.parse(text) as Record<string, unknown>;
  switch (message.type) {
    case 'LOGIN_WEB_READY':
      return { type: 'ready' };
    case 'H5_ERROR':
      return { type: 'report', payload: message.payload };
    case 'NATIVE_WALLET_PICKER':
    case 'NATIVE_WC_LOGIN':
    case 'NATIVE_GOOGLE_LOGIN':
    case 'NATIVE_OKX_LOGIN':
      return { type: 'signIn', method: SIGN_IN_METHODS[message.type] };
    case 'SET_APP_LANGUAGE':
      return { type: 'language', language: message.language };
    case 'OPEN_USER_AGREEMENT':
      return { type: 'legal', path: undefined };
    case 'OPEN_LEGAL_PAGE':
      return { type: 'legal', path: message.path };
    case 'LOGIN_SUCCESS':
      return { type: 'signedIn', payload: message.payload };
    case 'LOGIN_DENIED':
      return { type: 'denied', payload: message.payload };
    default:
      // "WINDOW_CLOSE", the Apple sign-in, which this phone lacks, and messages of newer pages.
      return { type: 'nothing' };
  }
}

const LEGAL_PATHS = ['/terms', '/privacy', '/en/terms', '/en/privacy'];

export function legalPageUrl(base: string, path: unknown, language: 'en' | 'zh'): string {
  const isKnown = typeof path === 'string' && LEGAL_PATHS.includes(path);
  const chosen = isKnown ? path : language === 'en' ? '/en/terms' : '/terms';
  return base.replace(/\/+$/, '') + chosen;
}
