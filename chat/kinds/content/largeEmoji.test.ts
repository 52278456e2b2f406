import { expect, it } from 'vitest';
import { largeEmoji } from './largeEmoji';

it.each([
  ['🎉', '🎉'],
  [' 👩‍👩‍👧‍👦❤️👍🏽 ', '👩‍👩‍👧‍👦❤️👍🏽'],
  ['[TUIEmoji_Beer]', '🍺'],
  ['🎉🎉🎉🎉', undefined],
  ['Yes 🎉', undefined],
  ['好', undefined],
  ['10', undefined],
  ['', undefined],
])('draws %j large only where emoji are all that is said', (text, drawn) => {
  expect(largeEmoji(text)).toBe(drawn);
});
