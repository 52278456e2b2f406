/*
 * Builds the rows offered after an "@" is typed. The assistant comes first and is matched by the
 * start of its own name, while the row for everybody and the members share one filter. Outside a
 * group the members are never looked at, so the list holds the assistant or nothing.
 */
import { AVATAR_MENTION_ALL } from '@/foundation/ui/people/defaultPictures';
import type { GroupMember } from '@/platform/im/models/groups';
import { TYPES } from '@/platform/im/constants';
import { AI_MENTION_USER_ID } from '@/foundation/ui/people/systemAccount';
import { AI_MENTION_DISPLAY_NAME, doesAiMentionMatchQuery } from './aiMention';
import type { MentionTarget } from './mentions';

export interface MentionPickerEntry extends MentionTarget {
  avatar?: string;
}

const ASSISTANT: MentionPickerEntry = {
  userID: AI_MENTION_USER_ID,
  displayName: AI_MENTION_DISPLAY_NAME,
};

interface Situation {
  /** The text typed after the "@", in lower case. */
  query: string;
  isGroup: boolean;
  members: readonly GroupMember[];
  me: string;
  /** The name that stands after the "@" to mention everybody. */
  everybody: string;
}

/** The people who can be mentioned, in the order of the group. */
export function mentionChoices(situation: Situation): MentionPickerEntry[] {
  const { query, isGroup, members, me, everybody } = situation;
  // The query must arrive in lower case, as only the names and ids are lowered here. "an" finds
  // "Joanna" in the middle of the name, but an id has to begin with it.
  const doesMentionUserMatch = ({ displayName, userID }: MentionPickerEntry) =>
    displayName.toLocaleLowerCase().includes(query) || userID.toLowerCase().startsWith(query);
  const assistant = doesAiMentionMatchQuery(query) ? [ASSISTANT] : [];
  if (!isGroup) return assistant;
  // A name card or nick of nothing but spaces counts as missing, so the id is the last resort.
  const people = members
    .filter(({ userID }) => userID !== me)
    .map(({ userID, nick, nameCard, avatar }) => ({
      userID,
      displayName: nameCard.trim() || nick.trim() || userID,
      avatar,
    }));
  const all = { userID: TYPES.MSG_AT_ALL, displayName: everybody, avatar: AVATAR_MENTION_ALL };
  return [...assistant, ...[all, ...people].filter(doesMentionUserMatch)];
}
