import type { ReactNode } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import type { ReportTarget } from './reportFlow';

interface TargetCardProps {
  target: ReportTarget;
  right: ReactNode;
}

/** The post or person that is reported. */
export function TargetCard({ target, right }: TargetCardProps) {
  const t = useTexts();
  const isPost = target.targetType === 'post';
  return (
    <ListGroup>
      <ListRow
        icon={isPost ? 'document-text-outline' : 'person-outline'}
        title={t(isPost ? 'postReport.post' : 'postReport.user')}
        subtitle={isPost ? target.postId : target.targetImUserId}
        right={right}
      />
    </ListGroup>
  );
}
