import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { checkSendBlock } from '@/chat/sending/sendBlock';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService, TUIStore } from '@/platform/im/engine';
import { peerOf } from '@/platform/im/conversationIds';
import { GroupDetails } from './GroupDetails';

const resolveCurrentGroupId = (): string =>
  TUIStore.getData(StoreName.GRP, 'currentGroupID') ||
  peerOf(TUIStore.getData(StoreName.CONV, 'currentConversationID'));

function refreshGroup(): void {
  const groupID = resolveCurrentGroupId();
  if (!groupID) return;
  TUIGroupService.switchGroup(groupID).catch((error: unknown) =>
    // The known profile stays on the page.
    console.warn('[group] profile not read again', error),
  );
}

/** The page behind a group's "…". */
export function ChatSettingScreen() {
  useFocusEffect(
    useCallback(() => {
      refreshGroup();
      void checkSendBlock();
    }, []),
  );
  return <GroupDetails />;
}
