import { t } from '@/foundation/i18n/texts';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import { getDefaultAvatar, type CreateGroupOptions } from './CreateGroupOption';
import { normalizeCustomGroupId } from './customGroupId';
import type { Person } from '@/foundation/ui/people/UserRow';

/** Returns the id of the new conversation; a failure is shown to the user. */
export async function createGroup(
  { name, groupID, type }: CreateGroupOptions,
  members: readonly Person[],
): Promise<string | undefined> {
  const request = {
    groupID: normalizeCustomGroupId(groupID),
    type,
    name,
    avatar: getDefaultAvatar(type),
    memberList: members.map(({ userID }) => ({ userID })),
    ...(type === TYPES.GRP_PUBLIC && { joinOption: TYPES.JOIN_OPTIONS_FREE_ACCESS }),
  };
  const made = await attempt(
    () => TUIGroupService.createGroup(request),
    alertFailure('failure.createGroup'),
  );
  if (!made) return undefined;
  const { group } = made.data;
  // People who can't be added by others were left out by the service.
  const missing = members.length + 1 - group.memberCount;
  if (missing > 0) {
    const names = members.map((member) => member.name).join(t('forward.comma'));
    const isEverybody = missing === members.length;
    const text1 = isEverybody
      ? t('inviteToGroup.refusedByAll', { names })
      : t('inviteToGroup.refused', { count: missing });
    showToast({ type: 'info', text1 });
  }
  return TYPES.CONV_GROUP + group.groupID;
}
