import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { useEngineData } from '@/chat/core/engineData';
import { hostHook, useHostHook } from '@/chat/core/hostHooks';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { PostActionSheet, type SheetAction } from '@/foundation/ui/ActionSheet';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { SearchField } from '@/foundation/ui/SearchField';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIGroupService, TUITranslateService } from '@/platform/im/engine';
import type { Group, GroupMember } from '@/platform/im/models';
import { changeGroup, confirmDestructive } from './groupActions';
import { canManage, myUserID } from './groupPermissions';

const kitText = (key: string) => TUITranslateService.t(`ChatSetting.${key}`);
const nameOf = ({ nameCard, nick, userID }: GroupMember) => nameCard || nick || userID;

const SHOWN_AT_FIRST = 6;
const SEARCHED_FROM = 12;
const DAY_S = 86_400;

const ROLES: Partial<Record<GroupMember['role'], string>> = {
  [TYPES.GRP_MBR_ROLE_OWNER]: 'OWNER',
  [TYPES.GRP_MBR_ROLE_ADMIN]: 'ADMIN',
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
  const [isOpen, setOpen] = useState(false);
  const [chosen, setChosen] = useState<GroupMember | null>(null);

  // The list comes in pages; the next one is asked for until everybody is here.
  useEffect(() => {
    if (isCompleted || (!isOpen && members.length >= SHOWN_AT_FIRST)) return;
    TUIGroupService.getGroupMemberList({ groupID }).catch((error: unknown) =>
      console.warn('[group] members not read', error),
    );
  }, [groupID, isCompleted, isOpen, members.length]);

  const wanted = keyword.trim().toLowerCase();
  const found = members.filter((member) => nameOf(member).toLowerCase().includes(wanted));
  const shown = isOpen ? found : found.slice(0, SHOWN_AT_FIRST);
  return (
    <View style={common.sectionGap}>
      <Text style={common.fieldLabel}>
        {`${kitText('GROUP_MEMBERS')} · ${t('groupSetting.memberCount', { count: memberCount })}`}
      </Text>
      {isOpen && memberCount >= SEARCHED_FROM && (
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
        {!isOpen && memberCount > SHOWN_AT_FIRST && (
          <ListRow
            icon="people-outline"
            title={t('groupSetting.showAllMembers')}
            onPress={() => setOpen(true)}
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
  const { v9 } = useAppTheme().theme;
  const name = nameOf(member);
  const isMe = member.userID === myUserID();
  const role = ROLES[member.role];
  return (
    <ListRow
      left={<SystemImAvatar userId={member.userID} uri={member.avatar} name={name} size={36} />}
      title={isMe ? `${name} (${kitText('YOU')})` : name}
      value={role && kitText(role)}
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
    if (canManage(me, member)) {
      const muteTime = isMuted(member) ? 0 : DAY_S;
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
            confirmDestructive(nameOf(member), t('groupSetting.removeMember'), () => {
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
