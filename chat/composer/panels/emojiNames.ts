import { emojiTexts } from '@/foundation/i18n/texts/emoji';

/** Names of both languages count: a draft may be older than the choice of language. */
const KEYS = new Map<string, string>(
  Object.entries(emojiTexts).flatMap(([textKey, names]) =>
    names.map((name) => [name, textKey.slice('Emoji.'.length)] as const),
  ),
);

/** Replaces the names of emoji by their keys: "[Smile]" is sent as "[TUIEmoji_Smile]". */
export const transformTextWithEmojiNamesToKeys = (text: string): string =>
  text.replace(/\[.+?\]/g, (run) => KEYS.get(run) ?? run);
