import type { CallName } from '@/platform/im/protocol';

/** They change nothing, or nothing that a second time would change again: everything else is made once. */
export const IDEMPOTENT_CALLS: ReadonlySet<CallName> = new Set([
  'beat',
  // Known by its own ID, and shown as sent whenever the service has it.
  'sendMessage',
  'setPushToken',
  'getMessages',
  'downloadMerger',
  'searchMessages',
  'getConversations',
  'getConversation',
  'getReceiveOption',
  'getProfiles',
  'getFriends',
  'checkFriends',
  'getFriendApplications',
  'readFriendApplications',
  'getBlocked',
  'getGroups',
  'getGroup',
  'getMembers',
  'getMemberProfiles',
  'getGroupApplications',
]);
