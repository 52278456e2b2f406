import * as z from 'zod/mini';
import {
  readChatStoreMessageList,
  readCurrentConversationID,
} from '@/chat/history/currentConversation';
import { parseJsonRecord } from '@/platform/im/customPayload';
import { getIMChat } from '@/foundation/chat/chatClient';
import { createStore } from '@/foundation/flow/store';
import { queryClient } from '@/foundation/query/queryClient';
import { filledText, listOf } from '@/foundation/schemas/schemas';
import { withAccount } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { isGroupConversation } from '@/platform/im/conversationIds';
import { paymentNews } from '@/redpacket/funding/paymentNews';
import { redpacketCardQuery } from './cardQuery';

const card = z.object({
  redpacketId: filledText,
  conversationID: filledText,
  /** The content of the future message. */
  data: filledText,
  /** Seconds, as messages have it. */
  time: z.number().check(z.positive()),
});
/** The card of a red packet that the user has paid for, until the service posts it. */
interface PendingRedpacketCard extends z.infer<typeof card> {
  /** The payment has failed: the card says so for as long as the app runs. */
  isFailed?: boolean;
}
const recordOf = accountRecord(
  'vorna_pending_redpacket_cards',
  recordBy<{ cards: PendingRedpacketCard[] }>(z.object({ cards: listOf(card) })),
);

/** A message like any other that is on its way. The service's own has the same id and takes its place. */
function messageOf(card: PendingRedpacketCard): IMMessage[] {
  const { redpacketId: ID, conversationID, time, isFailed } = card;
  const isGroup = isGroupConversation(conversationID);
  const conversationType = isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C;
  const to = conversationID.slice(conversationType.length);
  const failed = { ...parseJsonRecord(card.data), status: 'failed' };
  const payload = { data: isFailed ? JSON.stringify(failed) : card.data };
  const draft = getIMChat()?.createCustomMessage({ to, conversationType, payload });
  if (!draft) return [];
  // With a progress, but no file: all that is written meanwhile arrives before it, and stands above it at once.
  const status = isFailed ? 'success' : 'unSend';
  return [{ ...draft, ID, time, status, progress: isFailed ? undefined : 0 }];
}

function createPendingRedpacketCards(me: string, isHere: () => boolean) {
  const awaited = createStore<ReadonlyMap<string, PendingRedpacketCard>>(new Map());

  function change(redpacketId: string, card?: PendingRedpacketCard) {
    const next = new Map(awaited.get());
    if (card) next.set(redpacketId, card);
    else next.delete(redpacketId);
    awaited.set(next);
    const kept = card && !card.isFailed ? [card] : [];
    recordOf(me)
      .update((stored) => {
        const others = stored?.cards.filter((one) => one.redpacketId !== redpacketId) ?? [];
        return others.length + kept.length > 0 ? { cards: [...others, ...kept] } : undefined;
      })
      .catch((error: unknown) =>
        console.warn('[redpacket] pending card not stored:', String(error)),
      );
  }

  /** Adds the waiting cards to the open chat, each once, however often its history is read anew. */
  function place(): void {
    const open = readCurrentConversationID();
    const missing: IMMessage[] = [];
    for (const card of awaited.get().values()) {
      if (card.conversationID !== open) continue;
      const shown = TUIStore.getMessageModel(card.redpacketId);
      const isRight = shown?.status === (card.isFailed ? 'success' : 'unSend');
      if (shown?.sequence !== undefined) change(card.redpacketId);
      else if (!isRight) missing.push(...messageOf(card));
    }
    if (missing.length === 0) return;
    TUIStore.update(StoreName.CHAT, 'messageList', [...readChatStoreMessageList(), ...missing]);
  }

  /** Asks the service for the state of the red packets; cards without an answer go on waiting. */
  async function refreshCards(cards: Iterable<PendingRedpacketCard>): Promise<void> {
    const ask = async (card: PendingRedpacketCard) => {
      const known = awaited.get().get(card.redpacketId);
      const query = { ...redpacketCardQuery(card.redpacketId), staleTime: 0 };
      const packet = await queryClient.fetchQuery(query).catch(() => undefined);
      const isNews = known !== awaited.get().get(card.redpacketId);
      if (!isHere() || isNews) return;
      const isWaiting = packet === undefined || packet?.status === 'created';
      const isFailed = packet?.status === 'failed';
      if (isWaiting || isFailed) change(card.redpacketId, { ...card, isFailed });
      else change(card.redpacketId);
    };
    await Promise.all([...cards].map(ask));
    if (isHere()) place();
  }

  // Cards of the last run of the app: their chats may have them by now, further back than is loaded.
  void recordOf(me)
    .read()
    .then((stored) => (isHere() ? refreshCards(stored?.cards ?? []) : undefined));

  return {
    of: (redpacketId: string) => awaited.get().get(redpacketId),
    all: () => awaited.get().values(),
    subscribe: awaited.subscribe,
    change,
    place,
    refreshCards,
    /** Ends the waiting for cards; the device still has them stored. */
    close: () => awaited.set(new Map()),
  };
}
const cards = withAccount(createPendingRedpacketCards, (own) => own.close());

TUIStore.watch(StoreName.CHAT, { messageList: () => cards()?.place() });

/** Looks up the state of these waiting cards, or of all after a time without a connection. */
export function refreshPendingRedpacketCards(redpacketIds?: readonly string[]): void {
  const isMeant = ({ redpacketId, isFailed }: PendingRedpacketCard) =>
    !isFailed && (redpacketIds?.includes(redpacketId) ?? true);
  const own = cards();
  void own?.refreshCards([...own.all()].filter(isMeant));
}

/** Resolves once a red packet stands in its chat, or can't be paid any more. */
export const whenRedpacketDecided = (redpacketId: string): Promise<void> =>
  new Promise((resolve) => {
    const own = cards();
    const look = () => {
      const card = own?.of(redpacketId);
      if (card && !card.isFailed) return;
      stop?.();
      resolve();
    };
    const stop = own?.subscribe(look);
    look();
  });

/** Removes a waiting card, as when the service has posted its own. */
export function removePendingRedpacketCard(redpacketId: string): void {
  const own = cards();
  if (own?.of(redpacketId)) own.change(redpacketId);
}

/**
 * Removes a card that the sender has deleted. The open chat may have handled the deletion first, and have added the
 * card again.
 */
export function deletePendingRedpacketCard(redpacketId: string): void {
  if (!cards()?.of(redpacketId)) return;
  removePendingRedpacketCard(redpacketId);
  const left = readChatStoreMessageList().filter(({ ID }) => ID !== redpacketId);
  TUIStore.update(StoreName.CHAT, 'messageList', left);
}

paymentNews.subscribe(() => {
  const own = cards();
  const { funding, is } = paymentNews.get() ?? {};
  const { redpacketId = '', conversationID, card: data } = funding ?? {};
  const known = own?.of(redpacketId);
  if (is === 'dropped') deletePendingRedpacketCard(redpacketId);
  else if (known && is === 'refused') own?.change(redpacketId, { ...known, isFailed: true });
  else if (conversationID && data && !known && is === 'reported') {
    if (TUIStore.getMessageModel(redpacketId)) return;
    const isOpen = conversationID === readCurrentConversationID();
    // With a slow clock the card would stand above messages that are already shown.
    const newest = isOpen ? (readChatStoreMessageList().at(-1)?.time ?? 0) : 0;
    const time = Math.max(Math.floor(Date.now() / 1000), newest);
    own?.change(redpacketId, { redpacketId, conversationID, data, time });
  }
  own?.place();
});
