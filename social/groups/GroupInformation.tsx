import { useEffect, useState } from 'react';
import { useHostHook } from '@/foundation/navigation/hostHooks';
import { useTexts } from '@/foundation/i18n/texts';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { TextPrompt } from '@/foundation/ui/TextPrompt';
import { TYPES } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import type { Group } from '@/platform/im/models';
import { changeGroup, confirmDestructive } from './groupActions';
import { isGroupOwnerOrAdmin } from './groupPermissions';
import { isGroupQrEnabled, setGroupQrEnabled } from './groupQrStatus';
import { SwitchRow } from '@/foundation/ui/SwitchRow';

/** The group's own pages, as far as the app has them, and my name in it. */
export function GroupInformation({ group }: { group: Group }) {
  const t = useTexts();
  const openAnnouncement = useHostHook('__onGroupSettingOpenAnnouncement');
  const searchChat = useHostHook('__onGroupSettingSearchChat');
  const openApplications = useHostHook('__onGroupSettingApplicationList');
  const showQr = useHostHook('__onGroupSettingShowQr');
  const { groupID, name, avatar, selfInfo } = group;
  const isLeader = isGroupOwnerOrAdmin(selfInfo?.role);
  return (
    <ListGroup>
      {openAnnouncement && (
        <ListRow
          title={t('groupAnnouncement.title')}
          chevron
          onPress={() => openAnnouncement({ groupID })}
        />
      )}
      {searchChat && (
        <ListRow
          title={t('groupSetting.searchChatContent')}
          chevron
          onPress={() => searchChat(TYPES.CONV_GROUP + groupID)}
        />
      )}
      {openApplications && isLeader && (
        <ListRow
          title={t('groupSetting.groupApplication')}
          chevron
          onPress={() => openApplications(groupID)}
        />
      )}
      {showQr && (
        <ListRow
          title={t('groupSetting.groupQrCode')}
          chevron
          onPress={() => showQr({ groupID, name, avatar })}
        />
      )}
      {showQr && isLeader && <HideQrRow key={groupID} groupID={groupID} />}
      <MyNameRow group={group} />
    </ListGroup>
  );
}

/** Only this phone remembers the choice, and the question before it says so. */
function HideQrRow({ groupID }: { groupID: string }) {
  const t = useTexts();
  const [isHidden, setHidden] = useState(false);
  useEffect(() => {
    void isGroupQrEnabled(groupID).then((isEnabled) => setHidden(!isEnabled));
  }, [groupID]);
  const hide = async (wanted: boolean) => {
    if (await changeGroup(() => setGroupQrEnabled(groupID, !wanted))) setHidden(wanted);
  };
  const label = t('groupSetting.disableGroupQr');
  return (
    <SwitchRow
      title={label}
      value={isHidden}
      onChange={(wanted) => {
        if (!wanted) return void hide(false);
        const question = t('groupSetting.disableGroupQrConfirm');
        confirmDestructive(question, t('common.confirm'), () => void hide(true));
      }}
    />
  );
}

function MyNameRow({ group: { groupID, selfInfo } }: { group: Group }) {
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
        initialText={nameCard}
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
