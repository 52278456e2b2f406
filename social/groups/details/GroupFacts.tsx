import { useState } from 'react';
import { useIsWaiting, whileRowWaits } from '@/foundation/chat/waitingRows';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { OptionRow } from '@/foundation/ui/OptionRow';
import { TextPrompt } from '@/foundation/ui/layers/TextPrompt';
import {
  TYPES,
  type GroupType,
  type GroupInviteOption,
  type GroupJoinOption,
} from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import type { Group } from '@/platform/im/models/groups';
import { changeGroup } from '@/social/groups/groupActions';
import { myGroupPermissions } from '@/social/groups/groupPermissions';

const KINDS: Readonly<Record<GroupType, PlainTextKey>> = {
  [TYPES.GRP_WORK]: 'groupSetting.groupTypeWork',
  [TYPES.GRP_PUBLIC]: 'groupSetting.groupTypePublic',
  [TYPES.GRP_MEETING]: 'groupSetting.groupTypeMeeting',
  [TYPES.GRP_COMMUNITY]: 'groupSetting.groupTypeCommunity',
  [TYPES.GRP_AVCHATROOM]: 'groupSetting.groupTypeLive',
};
const JOINING: Readonly<Record<GroupJoinOption, PlainTextKey>> = {
  [TYPES.JOIN_OPTIONS_DISABLE_APPLY]: 'ChatSetting.DISABLE_JOIN',
  [TYPES.JOIN_OPTIONS_NEED_PERMISSION]: 'ChatSetting.ADMIN_APPROVAL',
  [TYPES.JOIN_OPTIONS_FREE_ACCESS]: 'ChatSetting.AUTO_APPROVAL',
};
const INVITING: Readonly<Record<GroupInviteOption, PlainTextKey>> = {
  [TYPES.INVITE_OPTIONS_DISABLE_INVITE]: 'ChatSetting.DISABLE_INVITE',
  [TYPES.INVITE_OPTIONS_NEED_PERMISSION]: 'ChatSetting.ADMIN_APPROVAL',
  [TYPES.INVITE_OPTIONS_FREE_ACCESS]: 'ChatSetting.AUTO_APPROVAL',
};

/** The group's type, how people join it, and the user's name in it. */
export function GroupFacts({ group }: { group: Group }) {
  const t = useTexts();
  const { groupID, type, joinOption, inviteOption } = group;
  const { canIUpdateJoinOptions, canIUpdateInviteOptions } = myGroupPermissions(group);
  const joiningRow = `joining ${groupID}`;
  const invitingRow = `inviting ${groupID}`;
  const changeOption = (
    row: string,
    option: { joinOption: GroupJoinOption } | { inviteOption: GroupInviteOption },
  ) =>
    void whileRowWaits(row, async () => {
      await changeGroup(() => TUIGroupService.updateGroupProfile({ groupID, ...option }));
    });
  return (
    <ListGroup>
      <PreviewNameCard group={group} />
      <ListRow title={t('ChatSetting.TYPE')} value={t(KINDS[type])} />
      <OptionRow
        title={t('ChatSetting.JOIN_OPTIONS')}
        options={JOINING}
        value={joinOption}
        isWaiting={useIsWaiting(joiningRow)}
        onChoose={
          canIUpdateJoinOptions
            ? (chosen) => changeOption(joiningRow, { joinOption: chosen })
            : undefined
        }
      />
      <OptionRow
        title={t('ChatSetting.INVITE_OPTIONS')}
        options={INVITING}
        value={inviteOption}
        isWaiting={useIsWaiting(invitingRow)}
        onChoose={
          canIUpdateInviteOptions
            ? (chosen) => changeOption(invitingRow, { inviteOption: chosen })
            : undefined
        }
      />
    </ListGroup>
  );
}

function PreviewNameCard({ group: { groupID, selfInfo } }: { group: Group }) {
  const t = useTexts();
  const [isEditing, setEditing] = useState(false);
  const nameCard = selfInfo?.nameCard ?? '';
  return (
    <>
      <ListRow
        title={t('ChatSetting.NAMECARD')}
        value={nameCard || selfInfo?.nick}
        chevron
        onPress={() => setEditing(true)}
      />
      <TextPrompt
        visible={isEditing}
        title={t('ChatSetting.EDIT_NAMECARD')}
        initialText={nameCard || selfInfo?.nick}
        isReplaced
        maxLength={50}
        canBeEmpty
        onClose={() => setEditing(false)}
        onSave={(text) =>
          changeGroup(() => TUIGroupService.setGroupMemberNameCard({ groupID, nameCard: text }))
        }
      />
    </>
  );
}
