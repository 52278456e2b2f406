import { useNavigation } from '@react-navigation/native';
import { useIsWaiting, whileRowWaits } from '@/foundation/chat/waitingRows';
import { useTexts } from '@/foundation/i18n/texts';
import { nameOnceGone } from '@/foundation/navigation/whileOnPage';
import { Button } from '@/foundation/ui/Button';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { TYPES } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import type { Group } from '@/platform/im/models/groups';
import { changeGroup, confirmDestructive } from '@/social/groups/groupActions';
import { myGroupPermissions } from '@/social/groups/groupPermissions';
import { leaveOrDisbandGroup, ENDINGS } from './leaveOrDisbandGroup';

/** The button to leave or disband the group. The owner can't leave: they hand the group over first, or disband it. */
export function GroupAction({ group }: { group: Group }) {
  const t = useTexts();
  const navigation = useNavigation();
  const { groupID } = group;
  const { isOwner, canITransferOwner } = myGroupPermissions(group);
  const how = isOwner ? 'disband' : 'leave';
  const { question, action } = ENDINGS[how];

  const clearingRow = `clear ${groupID}`;
  const isClearing = useIsWaiting(clearingRow);
  const clearHistory = async () => {
    const conversationID = TYPES.CONV_GROUP + groupID;
    const whom = nameOnceGone(group.name);
    if (!(await changeGroup(() => TUIChatService.clearHistoryMessage(conversationID)))) return;
    showToast({ type: 'success', text1: t('groupSetting.historyCleared'), text2: whom() });
  };
  const end = useAction(() => leaveOrDisbandGroup(how, groupID), ENDINGS[how].failed);
  return (
    <>
      <ListGroup>
        <ListRow
          destructive
          title={t('ChatSetting.CLEAR_CHAT_HISTORY')}
          isWaiting={isClearing}
          onPress={() =>
            confirmDestructive(
              t('ChatSetting.CONFIRM_CLEAR_HISTORY'),
              t('common.clear'),
              () => void whileRowWaits(clearingRow, clearHistory),
            )
          }
        />
        {canITransferOwner && (
          <ListRow
            destructive
            title={t('ChatSetting.TRANSFER_OWNER')}
            chevron
            onPress={() => navigation.navigate('GroupMembers', { groupID, choosesOwner: true })}
          />
        )}
      </ListGroup>
      <Button
        kind="dangerOutline"
        label={t(action)}
        loading={end.isRunning}
        onPress={() => confirmDestructive(t(question), t(action), () => void end.run())}
      />
    </>
  );
}
