import { readAppConfig } from '@/foundation/config/appConfig';
import { getAppLocale } from '@/foundation/i18n/language';
import { WalletError } from '@/wallet/core/walletError';

/** Payments and proofs pass through these pages: a build has to name their host. */
function pageBase(): string {
  const { WEB_LOGIN_BASE_URL, API_BASE_URL } = readAppConfig();
  const base = String(WEB_LOGIN_BASE_URL || API_BASE_URL || '').trim();
  if (!/^https?:\/\/[^/]/i.test(base)) throw new WalletError('noBridgeHost');
  return base.replace(/\/+$/, '');
}

/** The address of a page that runs inside a wallet app. No secret may stand in it: other apps log it. */
export function buildBridgeUrl(
  page: string,
  fields: Record<string, string | undefined>,
  version: string,
): string {
  const filled = Object.entries(fields).filter(
    (field): field is [string, string] => field[1] !== undefined && field[1] !== '',
  );
  const query = new URLSearchParams(filled);
  query.set('_ts', String(Date.now()));
  query.set('_bridge', version);
  query.set('_vornaLang', getAppLocale());
  return `${pageBase()}/${page}.html?${query}`;
}

export function toBase64(text: string): string {
  const bytes = new TextEncoder().encode(text);
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
}
