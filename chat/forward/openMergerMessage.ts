import { StackActions } from '@react-navigation/native';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';

export type HistoryMessage = IMMessage<typeof TYPES.MSG_MERGER>;

/** The histories of the open viewers: one inside another history is found nowhere else. */
const opened = new Map<string, HistoryMessage>();

/** Opens a forwarded history above the present page, which may show another history. */
export function openMergerMessage(message: HistoryMessage): void {
  const { ID } = message;
  if (!ID || !navigationRef.isReady()) return;
  opened.set(ID, message);
  navigationRef.dispatch(StackActions.push('MergerMessageDetail', { messageId: ID }));
}

/** The history of a viewer's route; undefined when it can't be found any more. */
export function openedHistory(ID: string): HistoryMessage | undefined {
  const message =
    opened.get(ID) ?? TUIStore.getData(StoreName.CHAT, 'messageList').find((one) => one.ID === ID);
  return message?.type === TYPES.MSG_MERGER ? message : undefined;
}

export const forgetHistory = (ID: string): void => void opened.delete(ID);
