import { TUITranslateService } from '@/platform/im/engine';
import { chatKitTexts } from './chatKitTexts';
import { language } from './language';

type Tables = Record<string, Record<string, string>>;

function tablesOf(place: 0 | 1): Tables {
  const tables: Tables = {};
  for (const [path, texts] of Object.entries(chatKitTexts)) {
    const [group = '', key = ''] = path.split('.');
    const text = texts[place];
    if (text !== null) (tables[group] ??= {})[key] = text;
  }
  return tables;
}

/** Hands the chat layer its texts, and keeps it in the language of the app. */
export function startChatKitTexts(): () => void {
  TUITranslateService.provideLanguages({ 'en-US': tablesOf(0), 'zh-CN': tablesOf(1) });
  // eslint-disable-next-line react-hooks/rules-of-hooks -- no hook, in spite of its name
  const follow = () => TUITranslateService.useI18n(language.get() === 'zh' ? 'zh-CN' : 'en-US');
  follow();
  return language.subscribe(follow);
}
