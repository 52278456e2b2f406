import { listenToChat } from '@/foundation/chat/chatClient';
import { asIdText } from '@/foundation/api/records';
import { queryClient } from '@/foundation/query/queryClient';
import { EVENT, TYPES } from '@/platform/im/constants';
import { cardRecordOf } from '@/platform/im/customPayload';
import type { IMMessage } from '@/platform/im/models/messages';
import { createBatcher } from '@/foundation/flow/createBatcher';
import {
  deletePendingRedpacketCard,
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
    // The service has posted the card itself.
    if (redpacketId === message.ID) removePendingRedpacketCard(redpacketId);
  }
}

/** What was said during a long absence is read as history, not told. */
const refreshAllRedpackets = () => void queryClient.invalidateQueries({ queryKey: redpacketsKey });
const refreshPendingCards = () => refreshPendingRedpacketCards();

const deletePendingCards = ({ data }: { data: { IDs?: string[] } }) =>
  data.IDs?.forEach(deletePendingRedpacketCard);

/** Cards look again when their chat, or Vorna, tells that somebody took a share or that it has ended. */
export const followRedpacketNews = (): (() => void) =>
  listenToChat({
    [EVENT.MESSAGE_RECEIVED]: hearRedpacketMessages,
    // What the service writes in my own name.
    [EVENT.MESSAGE_CHANGED]: hearRedpacketMessages,
    [EVENT.MESSAGE_DELETED]: deletePendingCards,
    [EVENT.HISTORY_GAP]: refreshAllRedpackets,
    [EVENT.SDK_READY]: refreshPendingCards,
  });
