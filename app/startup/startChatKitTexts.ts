import { TUITranslateService } from '@/platform/im/engine';
import { chatKitTexts, piecesOfOneLanguage } from '@/foundation/i18n/chatKitTexts';
import { language, type AppLocale } from '@/foundation/i18n/language';

type Tables = Record<string, Record<string, string>>;

function tablesOf(locale: AppLocale): Tables {
  const texts: Record<string, string> = { ...piecesOfOneLanguage[locale] };
  for (const [path, [en, zh]] of Object.entries(chatKitTexts)) {
    texts[path] = locale === 'en' ? en : zh;
  }
  const tables: Tables = {};
  for (const [path, text] of Object.entries(texts)) {
    const [group = '', key = ''] = path.split('.');
    (tables[group] ??= {})[key] = text;
  }
  return tables;
}

/** Hands the chat layer its texts, and keeps it in the language of the app. */
export function startChatKitTexts(): () => void {
  TUITranslateService.provideLanguages({ 'en-US': tablesOf('en'), 'zh-CN': tablesOf('zh') });
  // eslint-disable-next-line react-hooks/rules-of-hooks -- no hook, in spite of its name
  const follow = () => TUITranslateService.useI18n(language.get() === 'zh' ? 'zh-CN' : 'en-US');
  follow();
  return language.subscribe(follow);
}
