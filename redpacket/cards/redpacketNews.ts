import { listenToChat } from '@/foundation/chat/chatClient';
import { asIdText } from '@/foundation/api/records';
import { queryClient } from '@/foundation/query/queryClient';
import { EVENT, TYPES } from '@/platform/im/constants';
import { cardRecordOf } from '@/platform/im/customPayload';
import type { IMChatEvents } from '@/platform/im/client/chat.types';
import type { IMMessage } from '@/platform/im/models/messages';
import { createBatcher } from '@/foundation/flow/createBatcher';
import {
  clearPendingRedpacketCards,
  reconcilePendingRedpacketCards,
  removePendingRedpacketCard,
  refreshPendingRedpacketCards,
} from './pendingRedpacketCards';
import { redpacketKey, redpacketsKey } from '@/foundation/api/redpackets';

/** When a whole group opens one red packet, each phone looks at it this often. */
const PAUSE_MS = 500;

const changed = createBatcher<string>((told) => {
  const redpacketIds = [...new Set(told)];
  for (const redpacketId of redpacketIds) {
    void queryClient.invalidateQueries({ queryKey: redpacketKey(redpacketId) });
  }
  refreshPendingRedpacketCards(redpacketIds);
}, PAUSE_MS);

function hearRedpacketMessages({ data }: { data: IMMessage[] }) {
  for (const message of data) {
    if (message.type !== TYPES.MSG_CUSTOM) continue;
    const redpacketId = asIdText(cardRecordOf(message).redpacketId);
    if (redpacketId) changed.add([redpacketId]);
  }
  reconcilePendingRedpacketCards(data);
}

/** Messages missed during a long absence come as history, without an event for each. */
const refreshAllRedpackets = () => void queryClient.invalidateQueries({ queryKey: redpacketsKey });
const refreshPendingCards = () => refreshPendingRedpacketCards();

function deletePendingCards({ data }: IMChatEvents[typeof EVENT.MESSAGE_DELETED]) {
  if (data.IDs) data.IDs.forEach(removePendingRedpacketCard);
  else clearPendingRedpacketCards(data.conversationID);
}

/** Refreshes the cards when a message tells that somebody took a share or that the red packet has ended. */
export const followRedpacketNews = (): (() => void) =>
  listenToChat({
    [EVENT.MESSAGE_RECEIVED]: hearRedpacketMessages,
    // Messages that the service writes in the user's own name.
    [EVENT.MESSAGE_CHANGED]: hearRedpacketMessages,
    [EVENT.MESSAGE_DELETED]: deletePendingCards,
    [EVENT.HISTORY_GAP]: refreshAllRedpackets,
    [EVENT.SDK_READY]: refreshPendingCards,
  });
