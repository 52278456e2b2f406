/*
 * Pins down how mentions are found, removed, searched and inserted in plain text, and how the
 * assistant's own mention is told from similar words. The tables feed text straight to the pure
 * functions, with no composer or field involved. Two people whose names begin alike serve the
 * tables that look for named people.
 */
import { describe, expect, it } from 'vitest';
import {
  doesAiMentionMatchQuery,
  hasCompletedAiMention,
  hasTrailingCompletedAiMention,
  stripAiMentions,
} from './aiMention';
import {
  getActiveMentionQuery,
  namedUsers,
  removeMentionTokenForSingleCharacterDeletion,
  shouldSuppressStaleMentionDeletionValue,
  withMention,
} from './mentions';

const anna = { userID: 'u1', displayName: 'Anna' };
/**
 * "Anna" is also the start of this name, so a search that tried the shorter name first would never
 * reach u2.
 */
const annaLee = { userID: 'u2', displayName: 'Anna Lee' };

describe('a name goes as a whole', () => {
  it.each([
    ['hi @Anna bob', 'hi @Ana bob', 'u1', 'hi bob'],
    ['hi @Anna bob', 'hi @Annabob', 'u1', 'hi bob'],
    ['@Anna Lee ', '@Anna ee ', 'u2', ''],
    ['x@Anna ', 'x@Ana ', undefined, undefined],
    ['hi @Anna bob', 'hi @Anna', undefined, undefined],
    ['@Anna Lee ', 'Not today', undefined, undefined],
    ['hi @Anna bob', 'h @Anna bob', undefined, undefined],
  ])('%j → %j', (before, after, userID, nextText) => {
    const found = removeMentionTokenForSingleCharacterDeletion(before, after, [anna, annaLee]);
    expect([found?.userID, found?.nextText]).toEqual([userID, nextText]);
  });

  it('even when the field still reports the old text', () => {
    const guard = { expiresAt: 600, replacementText: 'hi ', staleText: 'hi @Anna ' };
    const reported = ['hi @Anna', 'hi @An', 'hi @Anna x', 'hi'];
    const isStale = (text: string) => shouldSuppressStaleMentionDeletionValue(text, guard, 600);
    expect(reported.filter(isStale)).toEqual(['hi @Anna', 'hi @An']);
    expect(shouldSuppressStaleMentionDeletionValue('hi @An', guard, 601)).toBe(false);
  });
});

it.each([
  ['@Anna and @Anna Lee ', ['u1', 'u2']],
  ['only @Anna Lee ', ['u2']],
  ['@Annabel', []],
  ['你好@Anna，早', ['u1']],
  ['nobody', []],
])('%j names %j', (text, users) => expect(namedUsers(text, [anna, annaLee])).toEqual(users));

// A space after the "@" ends the search with null, while a bare "@" gives an empty query, which is
// still a search.
it.each([
  ['hi @', ''],
  ['hi @An', 'an'],
  ['price @ 5', null],
  ['write to bob@an', null],
  ['你好@', ''],
])('%j looks for %j', (text, query) => expect(getActiveMentionQuery(text)).toBe(query));

it.each([
  ['hello @an', 'hello @Anna '],
  ['hello', 'hello @Anna '],
  ['', '@Anna '],
])('Anna after %j', (text, next) => expect(withMention(text, 'Anna')).toBe(next));

describe('the assistant is asked by its name', () => {
  it.each([
    ['ask @ai now', true],
    ['@AI', true],
    ['mail@AI x', false],
    ['@AIR', false],
  ])('%j: %s', (text, isAsked) => expect(hasCompletedAiMention(text)).toBe(isAsked));

  it.each([
    ['hi @AI ', true],
    ['hi @AI', false],
    ['mail@AI ', false],
  ])('at the end of %j: %s', (text, isAsked) =>
    expect(hasTrailingCompletedAiMention(text)).toBe(isAsked),
  );

  // Blanks after the mention go with it but line breaks don't, which is why "Tell me, , why" keeps
  // the space before the "@".
  it.each([
    ['@AI  what is this', 'what is this'],
    ['Tell me, @ai , why:\n  a = 1\n\n  b = 2 @AI', 'Tell me, , why:\n  a = 1\n\n  b = 2'],
    ['write to bob@ai.example', 'write to bob@ai.example'],
    ['@AIR', '@AIR'],
  ])('%j asks %j', (text, question) => expect(stripAiMentions(text)).toBe(question));

  // A lone space is trimmed to an empty query, and every string starts with that.
  it('and found by its first letters', () =>
    expect([' ', 'A', 'ai', 'aix', 'i'].filter(doesAiMentionMatchQuery)).toEqual([' ', 'A', 'ai']));
});
