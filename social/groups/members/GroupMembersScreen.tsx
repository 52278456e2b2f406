import { useDeferredValue, useState } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useLeave } from '@/foundation/navigation/useLeave';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded, LoadFailed } from '@/foundation/ui/page/Loaded';
import { SearchField } from '@/foundation/ui/SearchField';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { useAction } from '@/foundation/ui/useAction';
import { StoreName } from '@/platform/im/constants';
import { TUIChatEngine, TUIGroupService } from '@/platform/im/engine';
import type { GroupMember } from '@/platform/im/models/groups';
import { PeopleListPage } from '@/social/contacts/PeopleListPage';
import { confirmDestructive } from '@/social/groups/groupActions';
import { filterMembers, getGroupMemberDisplayName, useGroupMembers } from './groupMembers';
import { RoleBadge } from './RoleBadge';

/** The members of the group: a tap opens a profile, or chooses the next owner. */
export function GroupMembersScreen({ route }: ScreenProps<'GroupMembers'>) {
  const { groupID, choosesOwner = false } = route.params;
  const t = useTexts();
  const leave = useLeave();
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  const [keyword, setKeyword] = useState('');
  const wanted = useDeferredValue(keyword.trim().toLowerCase());
  const { members, query, loadMore } = useGroupMembers(groupID, wanted !== '');
  const [chosenID, setChosenID] = useState<string>();

  const me = TUIChatEngine.getMyUserID();
  const found = filterMembers(members, wanted);
  const shown = choosesOwner ? found.filter(({ userID }) => userID !== me) : found;
  // A member that the search has hidden doesn't count as chosen.
  const chosen = choosesOwner ? shown.find(({ userID }) => userID === chosenID) : undefined;

  const pressMember = (member: GroupMember) => {
    const { userID, nick, avatar, role } = member;
    if (choosesOwner) return setChosenID(userID === chosenID ? undefined : userID);
    onShowUserInfo({
      userID,
      nick,
      avatar,
      groupID,
      myRoleInGroup: group?.selfInfo?.role,
      memberRoleInGroup: role,
      addFriendEntry: 'group',
    });
  };
  const transferOwner = useAction(async (member: GroupMember) => {
    await TUIGroupService.changeGroupOwner({ groupID, newOwnerID: member.userID });
    const name = getGroupMemberDisplayName(member);
    showToast({ type: 'success', text1: t('groupSetting.transferred', { name }) });
    leave();
  }, 'groupSetting.changeFailed');
  const confirmTransferOwner = (member: GroupMember) =>
    confirmDestructive(
      t('groupSetting.transferConfirm', { name: getGroupMemberDisplayName(member) }),
      t('ChatSetting.TRANSFER_OWNER'),
      () => void transferOwner.run(member),
    );

  const count = group?.groupID === groupID ? group.memberCount : members.length;
  const name = t(choosesOwner ? 'ChatSetting.TRANSFER_OWNER' : 'ChatSetting.GROUP_MEMBERS');
  return (
    <PeopleListPage
      title={choosesOwner || count === 0 ? name : `${name} (${count})`}
      above={
        <SearchField
          value={keyword}
          onChangeText={setKeyword}
          placeholder={t('groupSetting.searchMembers')}
        />
      }
      rows={shown}
      keyOf={({ userID }) => userID}
      renderRow={(member) => {
        const { userID, avatar } = member;
        const name = getGroupMemberDisplayName(member);
        return (
          <UserRow
            user={{
              userID,
              avatar,
              name: userID === me ? `${name} (${t('ChatSetting.YOU')})` : name,
            }}
            isChecked={choosesOwner ? userID === chosen?.userID : undefined}
            right={<RoleBadge member={member} />}
            onPress={() => pressMember(member)}
          />
        );
      }}
      onEndReached={loadMore}
      footer={
        shown.length > 0 && query.error ? (
          <LoadFailed query={query} failed="groupSetting.membersFailed" />
        ) : null
      }
      empty={
        <Loaded
          query={query}
          failed="groupSetting.membersFailed"
          empty={<EmptyState drawing="search" title={t('groupSetting.nobodyFound')} />}
        />
      }
      below={
        choosesOwner && (
          <Button
            label={t('ChatSetting.TRANSFER_OWNER')}
            disabled={!chosen}
            loading={transferOwner.isRunning}
            onPress={() => chosen && confirmTransferOwner(chosen)}
          />
        )
      }
    />
  );
}
