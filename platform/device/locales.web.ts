import { pageRoots } from './pageRoots.web';

/** The languages the user prefers, first choice first, as "zh-CN" or "en-US". */
export function preferredLocales(): string[] {
  return [...navigator.languages];
}

/** Calls `listener` whenever the preferred languages may have changed. */
export const onLocalesChange = (listener: () => void): void =>
  window.addEventListener('languagechange', listener);

/** Tells screen readers, translators and wallets in the page which language it speaks. */
export function announceLanguage(language: string): void {
  for (const root of pageRoots()) root.lang = language;
}
