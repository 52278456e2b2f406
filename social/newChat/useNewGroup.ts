import { useState } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { Person } from '@/foundation/ui/people/UserRow';
import { useAction } from '@/foundation/ui/useAction';
import { StoreName, TYPES } from '@/platform/im/constants';
import { createGroup } from '@/social/groups/createGroup';
import { suggestedGroupName, type CreateGroupOptions } from '@/social/groups/CreateGroupOption';
import { isValidCustomGroupId } from '@/social/groups/customGroupId';
import { personFromProfile, withUserToggled } from './useUserSearch';

/** Without a name, the group is named after its members. */
type NewGroup = Omit<CreateGroupOptions, 'name'> & Partial<Pick<CreateGroupOptions, 'name'>>;

const NEW_GROUP: NewGroup = { groupID: '', type: TYPES.GRP_WORK };

/** The group being created: its members, name and other options. */
export function useNewGroup(onFounded: (conversationID: string) => void) {
  const t = useTexts();
  const [members, setMembers] = useState<readonly Person[]>([]);
  const [group, setGroup] = useState(NEW_GROUP);
  const me = useEngineData(StoreName.USER, 'userProfile');
  const friends = useEngineData(StoreName.FRIEND, 'friendList');
  // The group's name is public, so it must not contain the user's private remarks.
  const publicly = (person: Person) => {
    const friend = friends.find(({ userID }) => userID === person.userID);
    return friend ? personFromProfile(friend.profile) : person;
  };
  const people = [...(me ? [personFromProfile(me)] : []), ...members.map(publicly)];
  const form: CreateGroupOptions = { ...group, name: group.name ?? suggestedGroupName(people) };

  const founding = useAction(async () => {
    const conversationID = await createGroup(form, members);
    // The step stays open after a failure, so that an id that is taken can be changed.
    if (conversationID) onFounded(conversationID);
  }, 'failure.createGroup');
  return {
    members,
    form,
    isBeingFounded: founding.isRunning,
    begin() {
      setMembers([]);
      setGroup(NEW_GROUP);
    },
    toggle: (user: Person) => setMembers((chosen) => withUserToggled(chosen, user)),
    change: (change: Partial<CreateGroupOptions>) =>
      setGroup((current) => ({ ...current, ...change })),
    found() {
      if (!form.name) return showThemedAlert({ title: t('newChat.nameRequired') });
      if (!isValidCustomGroupId(form.groupID)) {
        return showThemedAlert({ title: t('groupCreate.groupIdCharsetHint') });
      }
      return void founding.run();
    },
  };
}
