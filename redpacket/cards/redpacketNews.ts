import { hearChat } from '@/foundation/chat/chatClient';
import { asIdText } from '@/foundation/api/records';
import { queryClient } from '@/foundation/query/queryClient';
import { EVENT, TYPES } from '@/platform/im/constants';
import { cardRecordOf } from '@/platform/im/customPayload';
import type { IMMessage } from '@/platform/im/models/messages';
import { createBurst } from '@/platform/im/client/burst';
import { deleteAwaitedCard, forgetAwaitedCard, lookAtAwaitedCards } from './awaitedCards';
import { redpacketKey, redpacketsKey } from '@/foundation/api/redpackets';

/** When a whole group opens one red packet, each phone looks at it this often. */
const PAUSE_MS = 500;

const changed = createBurst<string>((told) => {
  const redpacketIds = [...new Set(told)];
  for (const redpacketId of redpacketIds) {
    void queryClient.invalidateQueries({ queryKey: redpacketKey(redpacketId) });
  }
  lookAtAwaitedCards(redpacketIds);
}, PAUSE_MS);

function hear({ data }: { data: IMMessage[] }) {
  for (const message of data) {
    if (message.type !== TYPES.MSG_CUSTOM) continue;
    const redpacketId = asIdText(cardRecordOf(message).redpacketId);
    if (redpacketId) changed.add([redpacketId]);
    // The service has posted the card itself.
    if (redpacketId === message.ID) forgetAwaitedCard(redpacketId);
  }
}

/** What was said during a long absence is read as history, not told. */
const lookAtAll = () => void queryClient.invalidateQueries({ queryKey: redpacketsKey });
const lookAtAwaited = () => lookAtAwaitedCards();

const forget = ({ data }: { data: { IDs?: string[] } }) => data.IDs?.forEach(deleteAwaitedCard);

/** Cards look again when their chat, or Vorna, tells that somebody took a share or that it has ended. */
export const followRedpacketNews = (): (() => void) =>
  hearChat({
    [EVENT.MESSAGE_RECEIVED]: hear,
    // What the service writes in my own name.
    [EVENT.MESSAGE_CHANGED]: hear,
    [EVENT.MESSAGE_DELETED]: forget,
    [EVENT.HISTORY_GAP]: lookAtAll,
    [EVENT.SDK_READY]: lookAtAwaited,
  });
