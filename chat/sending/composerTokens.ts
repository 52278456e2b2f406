import { BASIC_EMOJI } from '@/platform/im/basicEmoji';

/** The character that the composer inserts for an emoji's key; other keys stay as they are. */
export function resolveBasicEmojiComposerValue(key: string): string {
  return BASIC_EMOJI.get(key) ?? key;
}

// The longest first: some characters begin like others.
const EMOJI = [...new Set(BASIC_EMOJI.values())].sort((a, b) => b.length - a.length);

/** What the delete key of the emoji panel leaves: one emoji, key or character less. */
export function removeLastChatComposerToken(text: string): string {
  const token = /\[[^\]]+\]$/.exec(text);
  if (token) return text.slice(0, token.index);
  const emoji = EMOJI.find((character) => text.endsWith(character));
  if (emoji) return text.slice(0, -emoji.length);
  return [...text].slice(0, -1).join('');
}
