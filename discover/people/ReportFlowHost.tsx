import { useState } from 'react';
import { removeCachedPost } from '@/discover/posts/postCache';
import { useStore } from '@/foundation/flow/store';
import { ReportPostFlowModal } from '@/moderation/reports/ReportPostFlowModal';
import { reportTarget, type ReportTarget } from './reportTarget';

const closeReportFlow = () => reportTarget.set(null);

/** The report form for a post or a person, above all pages. */
export function ReportFlowHost() {
  const open = useStore(reportTarget);
  // The last target stays while the form slides away.
  const [last, setLast] = useState<ReportTarget | null>(open);
  if (open && open !== last) setLast(open);
  if (!last) return null;
  const { userId, postId, detail, onGone } = last;
  const complete = () => {
    closeReportFlow();
    if (postId) removeCachedPost(postId);
    onGone?.();
  };
  return (
    <ReportPostFlowModal
      visible={open !== null}
      postId={postId}
      targetType={postId ? 'post' : 'user'}
      targetImUserId={userId}
      initialDetail={detail}
      onClose={closeReportFlow}
      onComplete={complete}
    />
  );
}
