import type { AppLocale } from '@/foundation/i18n/language';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import { shouldInterceptWebViewUrl } from '@/foundation/links/externalLinks';

const PAGES = ['/terms', '/privacy', '/account-deletion', '/rules', '/report-process'];
const TITLES: Partial<Record<string, PlainTextKey>> = {
  terms: 'settings.about.userAgreement',
  privacy: 'settings.about.privacyPolicy',
  rules: 'appeal.help.rules',
  'report-process': 'appeal.help.reportProcess',
};
const PATHS = new Set(PAGES.flatMap((page) => [page, `/en${page}`]));

/** Whether `target` is a legal page on the host of `base`; only those stay inside the app. */
function isLegalPageNav(base: string, target: string): boolean {
  if (!URL.canParse(base) || !URL.canParse(target)) return false;
  const { hostname, protocol, pathname } = new URL(target);
  const isWeb = protocol === 'http:' || protocol === 'https:';
  const isSameHost = hostname === new URL(base).hostname;
  return isWeb && isSameHost && PATHS.has(pathname.replace(/\/+$/, ''));
}

/** The https form of an http link on a page that came over https. */
function upgradeToHttps(base: string, target: string): string | undefined {
  const link = target.trim();
  const isDowngrade = /^https:\/\//i.test(base.trim()) && /^http:\/\//i.test(link);
  return isDowngrade ? `https://${link.slice('http://'.length)}` : undefined;
}

export type LegalNavigation =
  | { kind: 'load' }
  | { kind: 'loadInstead'; url: string }
  /** The link belongs to the browser or to another app. */
  | { kind: 'handOver' }
  | { kind: 'ignore' };

/** Whether a link on the legal page `base` opens there, in the browser, or not at all. */
export function decideLegalNavigation(base: string, target: string): LegalNavigation {
  if (!target || target === 'about:blank') return { kind: 'load' };
  if (!isLegalPageNav(base, target)) {
    const leaves = shouldInterceptWebViewUrl(target) || /^https?:\/\//i.test(target);
    return { kind: leaves ? 'handOver' : 'ignore' };
  }
  const url = upgradeToHttps(base, target);
  return url ? { kind: 'loadInstead', url } : { kind: 'load' };
}

/** The same legal page in another language, with its title; undefined for pages without one. */
export function translateLegalPage(url: string, locale: AppLocale) {
  const [, host = '', page = ''] = /^(.*?)(?:\/en)?\/([\w-]+)\/*$/.exec(url) ?? [];
  const title = TITLES[page];
  return title && { title, url: `${host}${locale === 'zh' ? '' : '/en'}/${page}` };
}
