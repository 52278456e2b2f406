import { useEffect, useState } from 'react';
import { perAccount } from '@/foundation/session/perAccount';
import type { CommentReplyTarget } from './commentThreads';

interface UnsentComment {
  draft: string;
  target?: CommentReplyTarget;
}

const unsentComments = perAccount(() => new Map<string, UnsentComment>());

/** Keeps a comment that has failed after its writer had turned away, until they comment on that post again. */
export const keepUnsentComment = (postId: string, comment: UnsentComment): void =>
  void unsentComments()?.set(postId, comment);

/** The comment that a field for new ones begins with. */
export function useUnsentComment(postId: string): UnsentComment | undefined {
  const [unsent] = useState(() => unsentComments()?.get(postId));
  useEffect(() => void unsentComments()?.delete(postId), [postId]);
  return unsent;
}
