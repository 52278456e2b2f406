import { getLocales } from 'expo-localization';

/** The languages the user prefers, first choice first, as "zh-CN" or "en-US". */
export function preferredLocales(): string[] {
  return getLocales().map((locale) => locale.languageTag);
}

/** The phone's own texts keep the phone's language. */
export function announceLanguage(_language: string): void {}
