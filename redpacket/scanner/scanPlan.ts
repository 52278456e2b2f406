import type { MessagePage } from '@/platform/im/client/chat.types';
import type { ConversationScanPlan, RedpacketSyncTask } from './scannerTables';

/** Whether a page ends at this message, or further back. */
const reaches = ({ messageList, nextReqMessageID, isCompleted }: MessagePage, sequence: number) =>
  isCompleted ||
  !nextReqMessageID ||
  messageList.some((message) => message.sequence !== undefined && message.sequence <= sequence);

/** The newest message before the first of these payments; 0, the whole history, where one has no such mark. */
export const lowerBoundOf = (tasks: readonly RedpacketSyncTask[]): number =>
  Math.min(...tasks.map(({ anchor }) => anchor?.sequence ?? 0));

/**
 * After a look at the newest page. What lies between it and the newest message of the last look comes first; an older
 * card than before begins the search anew.
 */
export function afterNewestPage(
  known: ConversationScanPlan | undefined,
  page: MessagePage,
  { conversationID, lowerBound }: Pick<ConversationScanPlan, 'conversationID' | 'lowerBound'>,
): ConversationScanPlan {
  const former = known && known.lowerBound <= lowerBound ? known : undefined;
  const { nextReqMessageID, messageList } = page;
  const newest = messageList.findLast(({ sequence }) => sequence !== undefined)?.sequence;
  const stopAt = former?.latestHead ?? lowerBound;
  const earlier = former?.gaps ?? [];
  return {
    conversationID,
    lowerBound: former?.lowerBound ?? lowerBound,
    latestHead: newest ?? stopAt,
    gaps: reaches(page, stopAt) ? earlier : [{ nextReqMessageID, stopAt }, ...earlier],
  };
}

/** After a look at the next page of the newest gap. */
export function afterOlderPage(
  plan: ConversationScanPlan,
  page: MessagePage,
): ConversationScanPlan {
  const [gap, ...others] = plan.gaps;
  if (!gap || reaches(page, gap.stopAt)) return { ...plan, gaps: others };
  return { ...plan, gaps: [{ ...gap, nextReqMessageID: page.nextReqMessageID }, ...others] };
}
