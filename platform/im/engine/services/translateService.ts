/*
 * Looks up texts by dotted key in the tables of the current language, and tells its listeners when
 * tables arrive or the language changes.
 */
import type { LanguageTag, TextTables, TranslateService } from '@/platform/im/engine/engine.types';

export interface Translation extends TranslateService {
  /** Called after each change of the language. */
  subscribe(listener: () => void): () => void;
}

export function createTranslateService(): Translation {
  const languages: Partial<Record<LanguageTag, TextTables>> = {};
  const listeners = new Set<() => void>();
  let current: LanguageTag = 'en-US';
  // Goes through a copy, so listeners may subscribe or leave while being told.
  const tell = () => [...listeners].forEach((listener) => listener());
  return {
    provideLanguages(tables) {
      // A language provided again replaces its former tables as a whole; they aren't merged.
      Object.assign(languages, tables);
      tell();
    },
    useI18n(language) {
      if (language === current) return;
      current = language;
      tell();
    },
    t(key) {
      // Splits at the first dot: 'A.b.c' is text 'b.c' in table 'A'. What isn't found comes back
      // as the key itself.
      const dot = key.indexOf('.');
      return languages[current]?.[key.slice(0, dot)]?.[key.slice(dot + 1)] ?? key;
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
