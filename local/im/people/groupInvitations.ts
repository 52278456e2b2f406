import { createRateLimit } from '@/local/api/rateLimit';
import type { ConversationSides } from '@/local/im/messages/conversationSides';
import { admits } from './privacy';
import type { Profiles } from './profiles';

type Between = (user: string, other: string) => boolean;

/** Returns a function that tells whether somebody may be brought into groups by another person. */
export function createInvitationRule(
  { areFriends, hasBlocked }: { areFriends: Between; hasBlocked: Between },
  profiles: Profiles,
  sides: ConversationSides,
): (user: string, by: string) => boolean {
  /** Limits how often one person can bring another into new groups. */
  const mayInviteAgain = createRateLimit(20, 3_600_000);
  /**
   * Limits how often somebody is brought into new groups by people whom they have never written to, since accounts are
   * made in no time.
   */
  const mayBeInvitedByStrangers = createRateLimit(30, 3_600_000);
  /** Limits how many people one person brings into groups: enough for a large party, but not for a crowd. */
  const mayInviteMore = createRateLimit(1000, 3_600_000);

  return (user, by) =>
    !hasBlocked(user, by) &&
    admits(profiles.privacyOf(user).whoCanInviteToGroup, areFriends(user, by)) &&
    mayInviteAgain(by + user) &&
    (sides.hasWrittenTo(user, by) || mayBeInvitedByStrangers(user)) &&
    mayInviteMore(by);
}
