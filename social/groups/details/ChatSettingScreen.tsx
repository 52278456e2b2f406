import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { checkSendBlock } from '@/chat/sending/sendBlock';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService, TUIStore } from '@/platform/im/engine';
import { peerOf } from '@/platform/im/conversationIds';
import { GroupDetails } from './GroupDetails';

const resolveCurrentGroupId = (): string =>
  TUIStore.getData(StoreName.GRP, 'currentGroupID') ||
  peerOf(TUIStore.getData(StoreName.CONV, 'currentConversationID'));

/** Returns the error of a failed try. */
async function refreshGroup(): Promise<Error | null> {
  const groupID = resolveCurrentGroupId();
  if (!groupID) return null;
  try {
    await TUIGroupService.switchGroup(groupID);
    return null;
  } catch (error) {
    console.warn('[group] profile not read again', error);
    return error instanceof Error ? error : new Error(String(error));
  }
}

/** The page behind a group's "…". */
export function ChatSettingScreen() {
  const [error, setError] = useState<Error | null>(null);
  const refetch = useCallback(() => {
    setError(null);
    void refreshGroup().then(setError);
  }, []);
  useFocusEffect(
    useCallback(() => {
      refetch();
      void checkSendBlock();
    }, [refetch]),
  );
  return <GroupDetails reading={{ error, refetch }} />;
}
