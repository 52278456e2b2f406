/*
 * Checks that emoji names become keys before sending, with unknown brackets left alone, and that
 * the delete key removes one whole token.
 */
import { expect, it } from 'vitest';
import { transformTextWithEmojiNamesToKeys } from './emojiNames';
import { removeLastChatComposerToken } from './lastToken';

it.each([
  ['[Smile] [sic] [TUIEmoji_Nope]', '[TUIEmoji_Smile] [sic] [TUIEmoji_Nope]'],
  ['[微笑]', '[TUIEmoji_Smile]'],
])('%j travels as %j', (text, sent) => {
  expect(transformTextWithEmojiNamesToKeys(text)).toBe(sent);
});

// These characters span several UTF-16 units, so cutting off one unit would leave a broken rest.
it.each([
  ['hi [TUIEmoji_Smile]', 'hi '],
  ['hi ❤️', 'hi '],
  ['hi 𝒳', 'hi '],
  ['hi 👍🏽', 'hi '],
  ['', ''],
])('the delete key turns "%s" into "%s"', (text, left) => {
  expect(removeLastChatComposerToken(text)).toBe(left);
});
