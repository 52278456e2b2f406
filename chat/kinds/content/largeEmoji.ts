import { wholeCharacters } from '@/foundation/ui/people/wholeCharacters';
import { withEmojiCharacters } from '@/platform/im/engine/basicEmoji';

const EMOJI = /^[\u2600-\u27bf\u2b00-\u2bff\u{1f000}-\u{1faff}]/u;
const MOST = 3;
/** Of three emoji as they travel. */
const LONGEST = 66;

/** The one, two or three emoji that are all somebody says; else undefined. */
export function largeEmoji(text: string): string | undefined {
  if (text.length > LONGEST) return undefined;
  const emoji = withEmojiCharacters(text).trim();
  const characters = wholeCharacters(emoji);
  const isAlone = characters.length > 0 && characters.length <= MOST;
  return isAlone && characters.every((one) => EMOJI.test(one)) ? emoji : undefined;
}
