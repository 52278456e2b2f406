import { getUserCenterAppName } from '@/foundation/config/appConfig';
import { getAppLocale } from '@/foundation/i18n/language';

/** The address of a page that runs inside a wallet app and comes back by a link. */
export function bridgePageUrl(
  webBase: string,
  page: string,
  fields: Record<string, string>,
  version: string,
): string {
  const query = new URLSearchParams({
    ...fields,
    appName: getUserCenterAppName(),
    _ts: String(Date.now()),
    _bridge: version,
    _vornaLang: getAppLocale(),
  });
  return `${webBase.trim().replace(/\/+$/, '')}/${page}?${query}`;
}

/** The wallet's own download page, which a build may name; it opens the wallet once installed. */
export function okxWalletDownloadPage(deepLink: string): string | undefined {
  const host = process.env.EXPO_PUBLIC_OKX_WALLET_WEB_HOST;
  return host && `${host}/download?deeplink=${encodeURIComponent(deepLink)}`;
}
