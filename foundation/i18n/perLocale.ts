import { getAppLocale, type AppLocale } from './language';

/** Makes something once for each language: a formatter costs a hundred times as much as its use. */
export function perLocale<T>(make: (locale: AppLocale) => T): () => T {
  const made = new Map<AppLocale, T>();
  return () => {
    const locale = getAppLocale();
    const one = made.get(locale) ?? make(locale);
    made.set(locale, one);
    return one;
  };
}
