import { expect, it } from 'vitest';
import { ApiError } from '@/foundation/api/apiError';
import { describeInteractionFailure } from './describeInteractionFailure';

it.each([
  ['You are muted from posting for now.', 'Cannot comment right now', 'Cannot post right now'],
  ['你已被禁言。', 'Cannot comment right now', 'Cannot post right now'],
  ['Too many requests, you are muted from posting', 'Comment failed', 'Post failed'],
  ['relation "posts" does not exist', 'Comment failed', 'Post failed'],
])('tells whoever reads "%s" why it did not go through', (words, comment, post) => {
  const titleOf = (kind: 'comment' | 'post') =>
    describeInteractionFailure(new ApiError(403, words), kind).title;
  expect([titleOf('comment'), titleOf('post')]).toEqual([comment, post]);
});

it('sends nobody to their connection when the post has been deleted', () => {
  const gone = new ApiError(404, 'This post is not there any more');
  const message = 'This post or comment is no longer there.';
  expect(describeInteractionFailure(gone, 'comment')).toEqual({ title: 'Comment failed', message });
});
