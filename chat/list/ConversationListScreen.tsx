import { LoadingState } from '@/foundation/ui/EmptyState';

export function ConversationListScreen() {
  return <LoadingState />;
}
