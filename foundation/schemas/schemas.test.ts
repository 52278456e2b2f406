import * as z from 'zod/mini';
import { expect, it } from 'vitest';
import {
  count,
  flag,
  id,
  listOf,
  transformed,
  maybeText,
  withAliases,
  readAs,
  text,
} from './schemas';

const person = withAliases(
  { id: ['imUserId', 'userID'] },
  z.object({ id, name: text, bio: maybeText, isFriend: flag, fans: count }),
);

it.each([
  [
    'a full answer',
    { id: 7, name: 'Maya', bio: 'x', isFriend: true, fans: 3 },
    { id: '7', name: 'Maya', bio: 'x', isFriend: true, fans: 3 },
  ],
  [
    'another name, and nothing else',
    { id: '', userID: ' u1 ' },
    { id: 'u1', name: '', bio: null, isFriend: false, fans: 0 },
  ],
  [
    'values of the wrong kind',
    { id: 'a', name: 5, bio: ' ', isFriend: 'yes', fans: -1 },
    { id: 'a', name: '', bio: null, isFriend: false, fans: 0 },
  ],
  ['nobody', { name: 'Maya' }, undefined],
  ['no record', 'Maya', undefined],
])('%s', (_name, sent, expected) => {
  expect(readAs(person, sent)).toEqual(expected);
});

it('leaves out of a list what it can’t read', () => {
  const names = transformed(z.object({ items: listOf(person) }), ({ items }) =>
    items.map((one) => one.id),
  );
  expect(readAs(names, { items: [{ id: 1 }, null, {}, { id: 2 }] })).toEqual(['1', '2']);
  expect(readAs(names, {})).toEqual([]);
});
