import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { withIMAction } from '@/foundation/chat/chatClient';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useLeave } from '@/foundation/navigation/useLeave';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { SearchField } from '@/foundation/ui/SearchField';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import { sortByName } from '@/social/contacts/contactSections';
import { NoFriends } from '@/social/contacts/NoFriends';
import { PeopleListPage } from '@/social/contacts/PeopleListPage';
import { inviteOutcome, type InviteOutcome } from './inviteOutcome';

/** The most people that the service checks in one call. */
const MAX_PER_REQUEST = 500;

/** Which of these people are in the group, however many others are. */
const existingMembersQuery = (groupID: string, userIDList: readonly string[]) => ({
  queryKey: ['group', groupID, 'inside', userIDList],
  queryFn: () =>
    withIMAction({
      actionName: 'get-group-members',
      async run(chat) {
        const inside: string[] = [];
        for (let at = 0; at < userIDList.length; at += MAX_PER_REQUEST) {
          const asked = userIDList.slice(at, at + MAX_PER_REQUEST);
          const { data } = await chat.getGroupMemberProfile({ groupID, userIDList: asked });
          inside.push(...data.memberList.map(({ userID }) => userID));
        }
        return inside;
      },
    }),
  staleTime: 0,
});

function outcomeText({ joined, waiting, refused }: InviteOutcome): string {
  if (waiting + refused === 0) return say('inviteToGroup.inviteSuccess');
  if (joined + refused === 0) return say('inviteToGroup.allPending', { count: waiting });
  const parts = [
    joined > 0 && say('inviteToGroup.joined', { count: joined }),
    waiting > 0 && say('inviteToGroup.waiting', { count: waiting }),
    refused > 0 && say('inviteToGroup.refused', { count: refused }),
  ];
  return parts.filter(Boolean).join(say('inviteToGroup.and'));
}

function showInviteOutcome(outcome: InviteOutcome): void {
  const hasWorked = outcome.joined + outcome.waiting > 0;
  showToast({ type: hasWorked ? 'success' : 'error', text1: outcomeText(outcome) });
}

/** Brings friends into the group. */
export function InviteToGroupScreen({ route }: ScreenProps<'InviteToGroup'>) {
  const { groupID } = route.params;
  const t = useTexts();
  const leave = useLeave();
  const friends = sortByName(
    useEngineData(StoreName.FRIEND, 'friendList').map(({ userID, remark, profile }) => ({
      userID,
      name: remark || profile.nick || userID,
      avatar: profile.avatar,
    })),
  );
  const inside = useQuery(
    existingMembersQuery(
      groupID,
      friends.map(({ userID }) => userID),
    ),
  );
  const [keyword, setKeyword] = useState('');
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());

  const candidates = inside.data
    ? friends.filter(({ userID }) => !inside.data.includes(userID))
    : [];
  const wanted = keyword.trim().toLowerCase();
  const shown = candidates.filter(({ userID, name }) =>
    [userID, name].some((text) => text.toLowerCase().includes(wanted)),
  );
  const toggle = (userID: string) =>
    setSelected((chosen) => {
      const next = new Set(chosen);
      if (!next.delete(userID)) next.add(userID);
      return next;
    });
  const invite = useAction(async () => {
    const userIDList = [...selected];
    const { data } = await TUIGroupService.addGroupMember({ groupID, userIDList });
    const outcome = inviteOutcome(data, userIDList.length);
    showInviteOutcome(outcome);
    if (outcome.joined + outcome.waiting > 0) leave();
  }, 'inviteToGroup.inviteFailed');

  const empty = (
    <Loaded
      query={inside}
      failed="loading.pageError"
      empty={
        <EmptyState
          drawing="people"
          title={t(wanted ? 'inviteToGroup.noResults' : 'inviteToGroup.empty')}
        />
      }
    />
  );
  return (
    <PeopleListPage
      title={t('inviteToGroup.title')}
      above={
        <SearchField
          value={keyword}
          onChangeText={setKeyword}
          placeholder={t('inviteToGroup.search')}
        />
      }
      rows={shown}
      keyOf={({ userID }) => userID}
      renderRow={(friend) => (
        <UserRow
          user={friend}
          isChecked={selected.has(friend.userID)}
          onPress={() => toggle(friend.userID)}
        />
      )}
      empty={friends.length > 0 ? empty : <NoFriends>{empty}</NoFriends>}
      below={
        candidates.length > 0 && (
          <Button
            label={t('inviteToGroup.inviteCount', { count: selected.size })}
            disabled={selected.size === 0}
            loading={invite.isRunning}
            onPress={() => void invite.run()}
          />
        )
      }
    />
  );
}
