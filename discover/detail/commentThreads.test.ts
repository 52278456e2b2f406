import { expect, it } from 'vitest';
import type { SocialComment } from '@/foundation/api/social/comments';
import { replyTargetOf, buildCommentThreads } from './commentThreads';

const comment = (id: string, parentId: string | null = null) => ({ id, parentId }) as SocialComment;

it('gathers answers under their first comment, and keeps those whose thread is still to come', () => {
  const known = [
    comment('1'),
    comment('8', '7'),
    comment('2', '1'),
    comment('3'),
    comment('4', '1'),
  ];
  const shown = (comments: SocialComment[]) =>
    buildCommentThreads(comments).map(({ root, replies }) => [
      root.id,
      ...replies.map(({ id }) => id),
    ]);
  expect(shown(known)).toEqual([['1', '2', '4'], ['3'], ['8']]);
  expect(shown([...known, comment('7')])).toEqual([['1', '2', '4'], ['3'], ['7', '8']]);
});

it('answers an answer in the same thread', () => {
  expect([comment('1'), comment('2', '1')].map((one) => replyTargetOf(one).parentId)).toEqual([
    '1',
    '1',
  ]);
});
