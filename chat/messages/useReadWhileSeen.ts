import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { useStore } from '@/foundation/flow/store';
import { useUserProfileTarget } from '@/foundation/people/profileLayer';
import { useIsCovered } from '@/foundation/ui/layers/cover';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { pendingLocateMessage } from './locateMessage';

/** What is new in the open conversation counts as read while the user sees its page, and there the end of the list. */
export function useReadWhileSeen(conversationID: string, isAtEnd: boolean): void {
  const isFocused = useIsFocused();
  const isCovered = useIsCovered();
  const isUnderProfile = useUserProfileTarget() !== null;
  // The list is about to leave its end for an older message.
  const isLeaving = useStore(
    pendingLocateMessage,
    (wanted) => wanted?.conversationID === conversationID,
  );
  const isSeen = isFocused && !isCovered && !isUnderProfile && isAtEnd && !isLeaving;
  useEffect(() => {
    if (!isSeen) return undefined;
    TUIStore.update(StoreName.CONV, 'seenConversationID', conversationID);
    return () => TUIStore.update(StoreName.CONV, 'seenConversationID', '');
  }, [conversationID, isSeen]);
}
