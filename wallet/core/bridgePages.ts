import { OKX_WALLET_WEB_HOST } from '@/foundation/links/externalLinks';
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

/** The wallet's own download page, which opens the wallet once it is installed. */
export function okxWalletDownloadPage(deepLink: string): string {
  return `${OKX_WALLET_WEB_HOST}/download?deeplink=${encodeURIComponent(deepLink)}`;
}
