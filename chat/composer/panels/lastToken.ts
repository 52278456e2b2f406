import { wholeCharacters } from '@/foundation/ui/people/wholeCharacters';

/** The text without its last emoji, name in brackets or character, for the emoji panel's delete key. */
export const removeLastChatComposerToken = (text: string): string =>
  /\[[^\]]+\]$/.test(text)
    ? text.slice(0, text.lastIndexOf('['))
    : text.slice(0, text.length - (wholeCharacters(text.slice(-32)).at(-1)?.length ?? 0));
