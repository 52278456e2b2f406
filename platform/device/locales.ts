import { getLocales } from 'expo-localization';
import { onForeground } from './appState';

/** The languages the user prefers, first choice first, as "zh-CN" or "en-US". */
export function preferredLocales(): string[] {
  return getLocales().map((locale) => locale.languageTag);
}

/** Calls `listener` whenever the preferred languages may have changed. */
export const onLocalesChange = (listener: () => void): void => void onForeground(listener);

/** The phone's own texts keep the phone's language. */
export function announceLanguage(_language: string): void {}
