import type {
  TaskCenterCommunityGuide,
  TaskCenterNewbie,
} from '@/foundation/api/taskCenter/newbie';
import type { AppLocale } from '@/foundation/i18n/language';
import { peerOf } from '@/platform/im/conversationIds';

type Window = Pick<TaskCenterNewbie, 'newbieExpireTime' | 'newbieExpired'>;

/** The server's answer counts more than the phone's clock. */
export const isNewbieCommunityWindowExpired = (
  { newbieExpired, newbieExpireTime }: Window,
  now = Date.now(),
): boolean => newbieExpired ?? (newbieExpireTime > 0 && newbieExpireTime <= now);

export const isTaskCenterNewbiePeriod = (window: Window, now = Date.now()): boolean =>
  window.newbieExpireTime > 0 && !isNewbieCommunityWindowExpired(window, now);

export type NewbieItemDisplayStatus = 'done' | 'expired' | 'todo';

export function resolveNewbieItemDisplayStatus(
  status: string,
  window: Window,
  now = Date.now(),
): NewbieItemDisplayStatus {
  // The service can end a single task before the others.
  if (status === 'done' || status === 'expired') return status;
  return isNewbieCommunityWindowExpired(window, now) ? 'expired' : 'todo';
}

export const isEveryTaskDone = ({ items }: Pick<TaskCenterNewbie, 'items'>): boolean =>
  items.length > 0 && items.every(({ status }) => status === 'done');

/** The language's own guide; the common one where that names no group. */
export function resolveTaskCenterCommunityGuide(
  { communityGuides, communityGuide }: TaskCenterNewbie,
  locale: AppLocale,
): TaskCenterCommunityGuide | undefined {
  const own = communityGuides[locale];
  return own?.groupIds.length ? own : (communityGuide ?? own);
}

/** Of every language, the reader's first. */
export function collectOfficialCommunityGroupIds(
  { communityGuides, communityGuide }: TaskCenterNewbie,
  locale: AppLocale,
): string[] {
  const guides = [communityGuides[locale], communityGuide, communityGuides.zh, communityGuides.en];
  return [...new Set(guides.flatMap((guide) => guide?.groupIds ?? []))];
}

const plain = (groupID: string) => peerOf(groupID.trim());

/** The first of `candidates` that is among the groups of this person. */
export const pickJoinedOfficialGroupId = (
  candidates: readonly string[],
  joined: readonly string[],
): string | undefined => {
  const known = new Set(joined.map(plain));
  return candidates.find((candidate) => known.has(plain(candidate)));
};

const PAST_INVITES = ['claimable', 'claimed', 'openable', 'opened', 'forfeited'];

/** Once all tasks are done, no friend can be named any more. */
export const shouldRemindOnFirstNewbieTaskPress = (given: {
  inviteAlreadyBound: boolean;
  newbieStatus: string;
}): boolean => !given.inviteAlreadyBound && !PAST_INVITES.includes(given.newbieStatus);
