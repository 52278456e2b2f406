import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { shortId } from '@/foundation/people/shortId';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { language } from '@/foundation/i18n/language';
import { t } from '@/foundation/i18n/texts';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import { queryClient } from '@/foundation/query/queryClient';
import { openPostComments, openPostSheet } from './openPostSheet';
import { prependNewPost } from './postCache';
import {
  commentAge,
  formatViewCount,
  postAge,
  relativeTime,
  collapseBlankLines,
} from './postFormats';
import { feedQuery } from './postQueries';
import { buildRepostChainText, repostRootOf } from './repostChain';
import { findShareInText } from './findShareInText';

const post = (name: string, body: string, repostOf: SocialPost | null = null) =>
  ({ id: name, author: { userId: name, name }, body, repostOf }) as SocialPost;

it('grows the chain by one link a repost, with the first post at its end', () => {
  const a = post('A', 'hello');
  const b = post('B', 'nice', a);
  const c = post('C', `wow${buildRepostChainText(b)}`, b);
  const unrelated = post('D', 'my own words', c);
  const ofDeleted = post('E', 'nice', post('', ''));
  expect([a, b, c, unrelated, ofDeleted].map(buildRepostChainText)).toEqual([
    '',
    '//@B:nice//@A:hello',
    '//@C:wow//@B:nice//@A:hello',
    '//@D:my own words//@A:hello',
    '//@E:nice',
  ]);
  expect([repostRootOf(unrelated), repostRootOf(a)]).toEqual([a, a]);
});

it.each([
  ['public', 1],
  ['fans', 0],
  ['private', 0],
])(
  'puts a new %s post on top of the feed of its author, and %d on top of that of everybody',
  (visibility, shown) => {
    const feeds = (['following', 'global'] as const).map((kind) => feedQuery(kind).queryKey);
    const empty = { pages: [{ items: [], nextCursor: null }], pageParams: [null] };
    for (const queryKey of feeds) queryClient.setQueryData(queryKey, empty as never);
    prependNewPost({ ...post('A', 'hello'), visibility } as SocialPost);
    const counts = feeds.map(
      (queryKey) => queryClient.getQueryData(queryKey)?.pages[0]?.items.length,
    );
    expect(counts).toEqual([1, shown]);
  },
);

it.each([
  ['Look:\n\nhttps://a.example/api/live/replays/abc/share/view。', 'replay', 'abc', 'Look:\n。'],
  ['vorna://replay/r%2F1 now', 'replay', 'r/1', 'now'],
  ['Come!\nvorna://live/s1', 'live', 's1', 'Come!'],
  ['vorna://live/s1 vorna://replay/r1', 'replay', 'r1', 'vorna://live/s1'],
  ['https://a.example/api/live/replays/abc/share', undefined],
  ['https://a.example/api/live/replays/a/b/share/view', undefined],
  ['vorna://replay/%E0%A4', undefined],
  ['Nothing to see', undefined],
])('finds in %j a %s', (text, kind, id?: string, words?: string) => {
  expect(findShareInText(text)).toEqual(kind && { kind, id, words });
});

it.each([
  ['One\nTwo\n\nThree', 'One\nTwo\n\nThree'],
  [`\n\nTop${'\n'.repeat(400)}End\n`, 'Top\n\nEnd'],
  ['Top\r\n \r\n\t\r\n  End', 'Top\n\n  End'],
])('a page shows %j without its gaps', (words, shown) => {
  expect(collapseBlankLines(words)).toBe(shown);
});

it.each([
  [0, '0'],
  [999, '999'],
  [1000, '1k'],
  [1250, '1.3k'],
  [12_345, '12.3k'],
  [1_000_000, '1000k'],
])('writes %d views as %s', (count, words) => {
  expect(formatViewCount(count)).toBe(words);
});

const NOW = Date.parse('2026-03-12T12:00:00Z');
beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => {
  vi.useRealTimers();
  language.set('en');
});

it.each([
  ['a time to come', -5, ['now', 'now', 'just now'], '刚刚'],
  ['59 minutes', 59, ['59m', '59m', '59m ago'], '59 分钟前'],
  ['an hour', 60, ['1h', '1h', '1h ago'], '1 小时前'],
  ['a day', 24 * 60, ['1d', '1d', '1d ago'], '1 天前'],
  ['a week', 7 * 24 * 60, ['7d', '7d', '2026-03-05'], '7 天前'],
  ['a month', 30 * 24 * 60, ['30d', '2026-02-10', '2026-02-10'], '30 天前'],
])('says how long ago %s is, in each place in its own form', (_what, minutes, forms, chinese) => {
  const time = new Date(NOW - minutes * 60_000).toISOString();
  language.set('en');
  expect([postAge, commentAge, relativeTime].map((say) => say(time, t))).toEqual(forms);
  language.set('zh');
  expect(postAge(time, t)).toBe(chinese);
});

it('shortens ids of more than 14 characters', () => {
  expect(['a'.repeat(14), '0123456789abcde'].map(shortId)).toEqual(['a'.repeat(14), '012345…bcde']);
});

it('the comments of a post stay open while the session is renewed, and close with it', () => {
  const change = (session: object | null) => {
    currentAuthRef.current = session as AuthData | null;
    notifySessionObservers(currentAuthRef.current, 'changed');
  };
  change({ im: { userId: 'maya' } });
  openPostComments(post('A', 'hello'));
  change({ im: { userId: 'maya' }, accessToken: 'renewed' });
  expect(openPostSheet.get()?.sheet).toBe('comments');
  change(null);
  expect(openPostSheet.get()).toBeNull();
});
