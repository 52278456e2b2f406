import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { listenToChat } from '@/foundation/chat/chatClient';
import { onForegroundChange } from '@/platform/device/appState';
import type { IMChatEvents } from '@/platform/im/client/chat.types';
import { EVENT, StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { isBeingPaid } from '@/redpacket/cards/pendingRedpacketCards';
import { findWaitingNews } from '@/redpacket/cards/waitingNews';
import { paymentNews } from '@/redpacket/funding/paymentNews';
import type { RedpacketSyncTask } from './scannerTables';
import {
  redpacketSyncTasks,
  registerRedpacketSyncTask,
  removeRedpacketSyncTasks,
  restScanners,
  resumeAllRedpacketScanners,
  takeOverLegacySyncTasks,
  wakeConversationScanner,
} from './syncTasks';

function hearPayment(): void {
  const { funding, is } = paymentNews.get() ?? {};
  if (!funding) return;
  const { redpacketId, conversationID = '', anchor: sequence } = funding;
  const isKnown = redpacketSyncTasks().some((task) => task.redpacketId === redpacketId);
  if (is !== 'reported') removeRedpacketSyncTasks([redpacketId]);
  // Each try to report it tells of it again.
  else if (!isKnown) {
    const anchor = sequence === undefined ? undefined : { sequence };
    registerRedpacketSyncTask({ redpacketId, conversationID, anchor });
  }
}

/** What the service tells of stands in the lists already: nothing has to be read for it. */
function hearMessages({ data }: { data: readonly IMMessage[] }): void {
  const sought = new Set(redpacketSyncTasks().map(({ redpacketId }) => redpacketId));
  if (sought.size === 0) return;
  const { posted, failed } = findWaitingNews(data, (redpacketId) => sought.has(redpacketId));
  removeRedpacketSyncTasks([...posted.keys(), ...failed]);
}

const forget = (isGone: (task: RedpacketSyncTask) => boolean) =>
  removeRedpacketSyncTasks(
    redpacketSyncTasks()
      .filter(isGone)
      .map(({ redpacketId }) => redpacketId),
  );

/** What the user has deleted is no longer looked for. */
function hearDeleted({ data }: IMChatEvents[typeof EVENT.MESSAGE_DELETED]): void {
  const { conversationID, IDs } = data;
  const isMeant = ({ redpacketId, confirmedMessage }: RedpacketSyncTask) =>
    IDs
      ? [redpacketId, confirmedMessage?.messageID ?? ''].some((ID) => IDs.includes(ID))
      : !isBeingPaid(redpacketId);
  forget((task) => task.conversationID === conversationID && isMeant(task));
}

/** Finds the cards of red packets wherever the chat service has left them, as long as somebody is signed in. */
export function followCards(): () => void {
  void takeOverLegacySyncTasks().then(resumeAllRedpacketScanners);
  const ends = [
    paymentNews.subscribe(hearPayment),
    TUIStore.watch(StoreName.CONV, {
      currentConversationID: (id) => wakeConversationScanner(id, 'enter-conversation'),
    }),
    listenToChat({
      [EVENT.SDK_READY]: () => wakeConversationScanner(readCurrentConversationID(), 'im-reconnect'),
      [EVENT.MESSAGE_RECEIVED]: hearMessages,
      // Messages that the service writes in the user's own name.
      [EVENT.MESSAGE_CHANGED]: hearMessages,
      [EVENT.MESSAGE_DELETED]: hearDeleted,
      [EVENT.CONVERSATION_DELETED]: ({ data }) =>
        forget(({ conversationID }) => data.includes(conversationID)),
      // Groups that are over for the user stay in the list.
      [EVENT.CONVERSATION_LIST_UPDATED]: ({ data }) =>
        forget(({ conversationID }) =>
          data.some((one) => one.conversationID === conversationID && one.ending !== undefined),
        ),
    }),
    onForegroundChange((isInFront) =>
      isInFront ? void resumeAllRedpacketScanners() : restScanners(),
    ),
  ];
  return () => ends.forEach((end) => end());
}
