import { isAccountStatusDeniedError, readAccountAppealToken } from '@/foundation/api/refusals';
import { DEVELOPMENT_WEB_HOST } from '@/foundation/config/appConfig';
import { t } from '@/foundation/i18n/texts';
import { showAccountStatusDeniedAlert } from '@/foundation/session/accountDenied';
import type { LoginMethod } from '@/foundation/session/session.types';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { loginErrorAlert, type LoginErrorText } from './loginErrors';

const BUILD = {
  packageName: process.env.EXPO_PUBLIC_ANDROID_APPLICATION_ID || 'app.vorna',
  sha1: process.env.EXPO_PUBLIC_ANDROID_CERTIFICATE_SHA1 || '—',
};

function worded(text: LoginErrorText): string {
  if ('plain' in text) return text.plain;
  switch (text.key) {
    case 'loginError.errorDetails':
    case 'loginError.serverReturned':
      return t(text.key, { message: text.message });
    case 'loginError.codeSuffix':
      return t(text.key, { code: text.code });
    case 'loginError.googleDeveloper':
      return t(text.key, BUILD);
    case 'loginError.googleServerUnreachable':
      return t(text.key, { host: DEVELOPMENT_WEB_HOST });
    default:
      return t(text.key);
  }
}

/** The alert for an account that the server refuses; false for every other failure. */
export function showDenied(error: unknown): boolean {
  if (!isAccountStatusDeniedError(error)) return false;
  showAccountStatusDeniedAlert({ appealToken: readAccountAppealToken(error) });
  return true;
}

export function presentLoginError(method: LoginMethod, error: unknown): void {
  if (showDenied(error)) return;
  const alert = loginErrorAlert(method, error);
  if (alert) showThemedAlert({ title: alert.title, message: alert.text.map(worded).join('') });
}
