import { useState } from 'react';
import { forgetPost } from '@/discover/posts/changePosts';
import { useStore } from '@/foundation/flow/store';
import { ReportPostFlowModal } from '@/moderation/reports/ReportPostFlowModal';
import { reported, type Reported } from './report';

const close = () => reported.set(null);

/** Asks over every page what is wrong with a post or a person. */
export function ReportLayer() {
  const open = useStore(reported);
  // What slides away stays as it was.
  const [last, setLast] = useState<Reported | null>(open);
  if (open && open !== last) setLast(open);
  if (!last) return null;
  const { userId, postId, detail, onGone } = last;
  const complete = () => {
    close();
    if (postId) forgetPost(postId);
    onGone?.();
  };
  return (
    <ReportPostFlowModal
      visible={open !== null}
      postId={postId}
      targetType={postId ? 'post' : 'user'}
      targetImUserId={userId}
      initialDetail={detail}
      onClose={close}
      onComplete={complete}
    />
  );
}
