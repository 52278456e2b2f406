import { wholeCharacters } from '@/foundation/ui/people/wholeCharacters';

/** What the delete key of the emoji panel leaves: one emoji, name in brackets or character less. */
export const removeLastChatComposerToken = (text: string): string =>
  /\[[^\]]+\]$/.test(text)
    ? text.slice(0, text.lastIndexOf('['))
    : text.slice(0, text.length - (wholeCharacters(text.slice(-32)).at(-1)?.length ?? 0));
