import { readChatStoreMessageList } from '@/chat/history/currentConversation';
import type { CustomMessage } from '@/chat/kinds/cards/cardKind';
import { TYPES } from '@/platform/im/constants';
import { cardRecordOf } from '@/platform/im/customPayload';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { parseRedpacketCardPayload, type RedpacketCardPayload } from './cardPayloads';

/** Reading a card takes some parsing, and a chat asks for all of them at every change. */
const read = new WeakMap<IMMessage, RedpacketCardPayload | null>();
function cardIn(message: IMMessage): RedpacketCardPayload | null {
  if (message.type !== TYPES.MSG_CUSTOM) return null;
  const known = read.get(message);
  if (known !== undefined) return known;
  const card = parseRedpacketCardPayload(cardRecordOf(message));
  read.set(message, card);
  return card;
}

let of: readonly IMMessage[] = [];
let keepers = new Map<string, { ID: string; isComplete: boolean }>();

/**
 * The card of each red packet in the open chat that is shown: the first complete one, else the first. Whoever copies a
 * card can't put theirs in its place by writing more into it.
 */
function keptCards(): typeof keepers {
  const messages = readChatStoreMessageList();
  if (messages === of) return keepers;
  [of, keepers] = [messages, new Map()];
  for (const message of messages) {
    const card = cardIn(message);
    if (!card) continue;
    const isComplete = card.symbol !== '';
    const kept = keepers.get(card.redpacketId);
    if (!kept || (isComplete && !kept.isComplete)) {
      keepers.set(card.redpacketId, { ID: message.ID, isComplete });
    }
  }
  return keepers;
}

/** Whether the chat has another card of the same red packet, as after a service has posted it twice. */
export function isSecondCard(
  { redpacketId }: RedpacketCardPayload,
  { ID }: CustomMessage,
): boolean {
  const kept = keptCards().get(redpacketId);
  // Other lists, such as those of search results, show theirs in any case.
  return !!kept && kept.ID !== ID && TUIStore.getMessageModel(ID) !== undefined;
}
