import { t } from '@/foundation/i18n/texts';
import { emojiTexts } from '@/foundation/i18n/texts/emoji';
import type { BasicEmojiKey } from '@/platform/im/basicEmoji';

const keyOf = (textKey: string) => textKey.slice('Emoji.'.length) as BasicEmojiKey;

const KEYS = new Set<string>(Object.keys(emojiTexts).map(keyOf));
const KEYS_BY_NAME = new Map<string, string>(
  Object.entries(emojiTexts).flatMap(([textKey, names]) =>
    names.map((name) => [name, keyOf(textKey)] as const),
  ),
);

const BRACKETED = /\[.+?\]/g;

/** "[TUIEmoji_Smile]" as people read it: "[Smile]". */
export const convertKeyToEmojiName = (key: BasicEmojiKey): string => t(`Emoji.${key}`);

export const transformTextWithKeysToEmojiNames = (text = ''): string =>
  text.replace(BRACKETED, (run) =>
    KEYS.has(run) ? convertKeyToEmojiName(run as BasicEmojiKey) : run,
  );

/** Names of both languages count: a draft may be older than the choice of language. */
export const transformTextWithEmojiNamesToKeys = (text = ''): string =>
  text.replace(BRACKETED, (run) => KEYS_BY_NAME.get(run) ?? run);
