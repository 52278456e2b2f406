import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { useEngineData } from '@/chat/core/engineData';
import { hostHook, useHostHook } from '@/foundation/navigation/hostHooks';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { PostActionSheet, type SheetAction } from '@/foundation/ui/ActionSheet';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { SearchField } from '@/foundation/ui/SearchField';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import type { Group, GroupMember } from '@/platform/im/models';
import { changeGroup, confirmDestructive } from './groupActions';
import { canManage, myUserID } from './groupPermissions';

const nameOf = ({ nameCard, nick, userID }: GroupMember) => nameCard || nick || userID;

const SHOWN_AT_FIRST = 8;
const SHOWN_MORE = 50;
const DAY_S = 86_400;

const ROLES: Partial<Record<GroupMember['role'], 'ChatSetting.OWNER' | 'ChatSetting.ADMIN'>> = {
  [TYPES.GRP_MBR_ROLE_OWNER]: 'ChatSetting.OWNER',
  [TYPES.GRP_MBR_ROLE_ADMIN]: 'ChatSetting.ADMIN',
};

const isMuted = ({ muteUntil }: GroupMember) => muteUntil * 1000 > Date.now();

/** The people of the group, and what I may do with each of them. */
export function GroupMembers({ group }: { group: Group }) {
  const t = useTexts();
  const { groupID, memberCount, selfInfo } = group;
  const common = commonStylesFor(useAppTheme().theme);
  const members = useEngineData(StoreName.GRP, 'currentGroupMemberList');
  const isCompleted = useEngineData(StoreName.GRP, 'isCompleted');
  const invite = useHostHook('__onGroupSettingInvite');
  const [keyword, setKeyword] = useState('');
  const [limit, setLimit] = useState(SHOWN_AT_FIRST);
  const [chosen, setChosen] = useState<GroupMember | null>(null);

  const wanted = keyword.trim().toLowerCase();
  // The list comes in pages; a search needs them all.
  const lacksMembers = !isCompleted && (wanted !== '' || members.length < limit);
  useEffect(() => {
    if (!lacksMembers) return;
    TUIGroupService.getGroupMemberList({ groupID }).catch((error: unknown) =>
      console.warn('[group] members not read', error),
    );
  }, [groupID, lacksMembers, members.length]);

  const found = members.filter((member) => nameOf(member).toLowerCase().includes(wanted));
  const shown = found.slice(0, wanted ? limit + SHOWN_MORE : limit);
  const isMoreToShow = found.length > shown.length || (!isCompleted && members.length >= limit);
  return (
    <View style={common.sectionGap}>
      <Text style={common.fieldLabel}>{`${t('ChatSetting.GROUP_MEMBERS')} · ${memberCount}`}</Text>
      {memberCount > SHOWN_AT_FIRST && (
        <SearchField
          value={keyword}
          onChangeText={setKeyword}
          placeholder={t('groupSetting.searchMembers')}
        />
      )}
      <ListGroup>
        {invite && (
          <ListRow
            icon="person-add-outline"
            title={t('groupSetting.inviteMembers')}
            chevron
            onPress={() => invite(groupID)}
          />
        )}
        {shown.map((member) => (
          <MemberRow key={member.userID} member={member} onPress={() => setChosen(member)} />
        ))}
        {isMoreToShow && (
          <ListRow
            icon="people-outline"
            title={t('groupSetting.moreMembers')}
            onPress={() => setLimit((count) => count + SHOWN_MORE)}
          />
        )}
      </ListGroup>
      <MemberActions
        member={chosen}
        groupID={groupID}
        me={selfInfo}
        onClose={() => setChosen(null)}
      />
    </View>
  );
}

function MemberRow({ member, onPress }: { member: GroupMember; onPress(): void }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const name = nameOf(member);
  const isMe = member.userID === myUserID();
  const role = ROLES[member.role];
  return (
    <ListRow
      left={<SystemImAvatar userId={member.userID} uri={member.avatar} name={name} size={36} />}
      title={isMe ? `${name} (${t('ChatSetting.YOU')})` : name}
      value={role && t(role)}
      right={isMuted(member) && <Icon name="mic-off-outline" size={16} color={v9.textSub} />}
      onPress={isMe ? undefined : onPress}
    />
  );
}

interface MemberActionsProps {
  member: GroupMember | null;
  groupID: string;
  me: GroupMember | undefined;
  onClose(): void;
}

function MemberActions({ member, groupID, me, onClose }: MemberActionsProps) {
  const t = useTexts();
  const actions: SheetAction[] = [];
  if (member) {
    const { userID } = member;
    if (hostHook('__onGroupSettingOpenPrivateChat')) {
      actions.push({
        key: 'chat',
        label: t('userProfile.privateMessage'),
        icon: 'chatbubble-outline',
        onPress: () => void hostHook('__onGroupSettingOpenPrivateChat')?.({ groupID, userID }),
      });
    }
    if (me?.role === TYPES.GRP_MBR_ROLE_OWNER) {
      const question = t('groupSetting.transferConfirm', { name: nameOf(member) });
      actions.push({
        key: 'owner',
        label: t('ChatSetting.TRANSFER_OWNER'),
        icon: 'key-outline',
        onPress: () =>
          confirmDestructive(question, t('common.confirm'), () => {
            const request = { groupID, newOwnerID: userID };
            void changeGroup(() => TUIGroupService.changeGroupOwner(request));
          }),
      });
    }
    if (canManage(me, member)) {
      const muteTime = isMuted(member) ? 0 : DAY_S;
      const question = t('groupSetting.removeConfirm', { name: nameOf(member) });
      actions.push(
        {
          key: 'mute',
          label: t(muteTime ? 'userProfile.mute' : 'userProfile.unmute'),
          icon: muteTime ? 'mic-off-outline' : 'mic-outline',
          onPress: () =>
            void changeGroup(() =>
              TUIGroupService.setGroupMemberMuteTime({ groupID, userID, muteTime }),
            ),
        },
        {
          key: 'remove',
          label: t('groupSetting.removeMember'),
          icon: 'person-remove-outline',
          destructive: true,
          onPress: () =>
            confirmDestructive(question, t('ChatSetting.DELETE_MEMBER'), () => {
              const request = { groupID, userIDList: [userID] };
              void changeGroup(() => TUIGroupService.deleteGroupMember(request));
            }),
        },
      );
    }
  }
  return (
    <PostActionSheet
      visible={member !== null}
      title={member ? nameOf(member) : undefined}
      cancelLabel={t('common.cancel')}
      actions={actions}
      onClose={onClose}
    />
  );
}
