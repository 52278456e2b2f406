import { getWebLoginBaseUrl } from '@/foundation/config/appConfig';
import { getAppLocale } from '@/foundation/i18n/language';
import { openLink, canOpenLink } from '@/platform/device/openLink';

/** Serves the wallet's download page and the https links that open the wallet itself. */
export const OKX_WALLET_WEB_HOST =
  process.env.EXPO_PUBLIC_OKX_WALLET_WEB_HOST || 'https://www.okx.com';

/** A page inside the app leaves these to the system. */
const TAKEN_FROM_PAGES = [
  'intent://',
  'vorna://',
  'okx://',
  'okxwallet://',
  'okxweb3://',
  'com.okex.wallet://',
  'bnc://',
  'wc:',
  `${OKX_WALLET_WEB_HOST}/download`,
];

/** Android denies knowing the apps behind these, and opens them all the same. */
const OPENED_UNASKED = [
  'vorna://',
  'okx://',
  'okxwallet://',
  'com.okex.wallet://',
  'tpdapp://',
  'bnc://',
  'wc:',
  `${OKX_WALLET_WEB_HOST}/`,
];

function startsWithOneOf(url: string, prefixes: readonly string[]): boolean {
  const lower = url.trim().toLowerCase();
  return prefixes.some((prefix) => lower.startsWith(prefix));
}

/** Turns an Android intent link into the plain link it stands for; leaves others as they are. */
export function normalizeExternalUrl(url: string): string {
  const link = url.trim();
  if (!/^intent:\/\//i.test(link)) return link;
  const rest = link.slice('intent://'.length);
  const end = rest.indexOf('#Intent');
  const body = end < 0 ? rest : rest.slice(0, end);
  if (!body) return link;
  const scheme = end < 0 ? undefined : /[;?]scheme=([^;]*)/i.exec(rest.slice(end))?.[1];
  return `${scheme?.trim().toLowerCase() ?? 'vorna'}://${body}`;
}

export function isOpenableExternalUrl(url: string): boolean {
  return /^[a-z][a-z0-9+.-]*:/i.test(normalizeExternalUrl(url));
}

export function shouldInterceptWebViewUrl(url: string): boolean {
  return startsWithOneOf(url, TAKEN_FROM_PAGES);
}

/** Whether a page stands on the host that this build signs in with. */
export const isOwnPage = (url: string): boolean =>
  url.startsWith(`${getWebLoginBaseUrl().replace(/\/+$/, '')}/`);

/** Our own pages go on in the language of the app, which need not be that of the browser. */
function inAppLanguage(link: string): string {
  if (!isOwnPage(link)) return link;
  const page = new URL(link);
  page.searchParams.set('_vornaLang', getAppLocale());
  return page.href;
}

interface OpenOptions {
  /** For links that other people wrote: only web pages open. */
  webPagesOnly?: boolean;
}

/** Hands a link to the system. False when nothing opened, so that the caller can try another way. */
export async function safeOpenUrl(url: string, options: OpenOptions = {}): Promise<boolean> {
  const link = normalizeExternalUrl(url);
  if (!isOpenableExternalUrl(link) || /^intent:/i.test(link)) return false;
  if (options.webPagesOnly && !/^https?:\/\//i.test(link)) return false;
  const mayOpen = startsWithOneOf(link, OPENED_UNASKED) || (await canOpenLink(link));
  return mayOpen && openLink(inAppLanguage(link));
}
