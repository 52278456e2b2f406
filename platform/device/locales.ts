import { getLocales } from 'expo-localization';

/** The languages the user prefers, first choice first, as "zh-CN" or "en-US". */
export function preferredLocales(): string[] {
  return getLocales().map((locale) => locale.languageTag);
}
