/*
 * Checks `withTips` on chats written as strings, where each word is the id of a line and a capital
 * letter marks a tip.
 */
import { expect, it } from 'vitest';
import { withTips } from './localTips';

it.each([
  ['nothing new', 'a b X c Y', 'a b c', 'a b X c Y'],
  ['lines that came meanwhile', 'a X Y', 'a b c', 'a X Y b c'],
  ['eldest lines left out', 'a X b Y c', 'b c d', 'X b Y c d'],
  ['no lines at all', 'X Y', '', 'X Y'],
])('a chat told anew keeps its tips: %s', (_case, before, told, expected) => {
  // Splitting '' gives one empty word, which is dropped so that the text stands for an empty chat.
  const lines = (text: string) => text.split(' ').flatMap((id) => (id ? [{ messageID: id }] : []));
  const isTip = ({ messageID }: { messageID: string }) => /[A-Z]/.test(messageID);
  expect(withTips(lines(told), lines(before), isTip)).toEqual(lines(expected));
});
