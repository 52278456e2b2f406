import * as z from 'zod/mini';
import {
  readChatStoreMessageList,
  readCurrentConversationID,
} from '@/chat/history/currentConversation';
import { cardRecordOf, parseJsonRecord } from '@/platform/im/customPayload';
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
import { parseRedpacketCardPayload } from './cardPayloads';
import { redpacketCardQuery } from './cardQuery';
import { findWaitingNews } from './waitingNews';

const storedCard = z.object({
  redpacketId: filledText,
  conversationID: filledText,
  /** The content of the future message. */
  data: filledText,
  /** Seconds, as messages have it. */
  time: z.number().check(z.positive()),
  /** "syncing": the chain has the payment, and the service is about to post the card. */
  state: z.catch(z.enum(['confirming', 'syncing', 'failed']), 'confirming'),
});
type StoredCard = z.infer<typeof storedCard>;
/** The card of a red packet that the user has paid for, until the service posts it. */
interface PendingRedpacketCard extends StoredCard {
  /** The service may have posted it while the app was off: it shows only once that was looked for in vain. */
  isUnsure?: boolean;
}
const recordOf = accountRecord(
  'vorna_pending_redpacket_cards',
  recordBy(z.object({ cards: listOf(storedCard) })),
);

const isFailed = ({ state }: PendingRedpacketCard) => state === 'failed';
const statusOf = (card: PendingRedpacketCard) => (isFailed(card) ? 'success' : 'unSend');

/** A message like any other that is on its way. The service's own takes its place. */
function messageOf(card: PendingRedpacketCard): IMMessage[] {
  const { redpacketId: ID, conversationID, time } = card;
  const isGroup = isGroupConversation(conversationID);
  const conversationType = isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C;
  const to = conversationID.slice(conversationType.length);
  const failed = { ...parseJsonRecord(card.data), status: 'failed' };
  const payload = { data: isFailed(card) ? JSON.stringify(failed) : card.data };
  const draft = getIMChat()?.createCustomMessage({ to, conversationType, payload });
  if (!draft) return [];
  // With a progress, but no file: all that is written meanwhile arrives before it, and stands above it at once.
  const progress = isFailed(card) ? undefined : 0;
  return [{ ...draft, ID, time, status: statusOf(card), progress }];
}

/** Whether a message is such a card, and not the service's own. */
const isPendingCard = (message: IMMessage): boolean =>
  message.sequence === undefined &&
  message.type === TYPES.MSG_CUSTOM &&
  parseRedpacketCardPayload(cardRecordOf(message))?.redpacketId === message.ID;

function createPendingRedpacketCards(me: string, isHere: () => boolean) {
  const awaited = createStore<ReadonlyMap<string, PendingRedpacketCard>>(new Map());

  function change(redpacketId: string, card?: PendingRedpacketCard) {
    const next = new Map(awaited.get());
    if (card) next.set(redpacketId, card);
    else next.delete(redpacketId);
    awaited.set(next);
    const kept = card ? [card] : [];
    recordOf(me)
      .update((stored) => {
        const others = stored?.cards.filter((one) => one.redpacketId !== redpacketId) ?? [];
        return others.length + kept.length > 0 ? { cards: [...others, ...kept] } : undefined;
      })
      .catch((error: unknown) =>
        console.warn('[redpacket] pending card not stored:', String(error)),
      );
  }

  /** Gives up the cards that the service has posted, and marks those whose payment has failed. */
  function reconcile(messages: readonly IMMessage[]) {
    const news = findWaitingNews(messages, (redpacketId) => awaited.get().has(redpacketId));
    const ofSameChat = (redpacketId: string, { conversationID }: IMMessage) =>
      awaited.get().get(redpacketId)?.conversationID === conversationID;
    for (const [redpacketId, message] of news.posted) {
      if (ofSameChat(redpacketId, message)) change(redpacketId);
    }
    for (const redpacketId of news.failed) {
      const card = awaited.get().get(redpacketId);
      if (card && !isFailed(card)) change(redpacketId, { ...card, state: 'failed' });
    }
  }

  /**
   * Makes the open chat show each waiting card once, however often its history is read anew. A posted card takes over
   * the row of the waiting one, so that nothing moves.
   */
  function place(): void {
    const open = readCurrentConversationID();
    const list = readChatStoreMessageList();
    const isOfThisChat = (card: PendingRedpacketCard) => card.conversationID === open;
    const standing = list.filter(isPendingCard);
    if (standing.length === 0 && ![...awaited.get().values()].some(isOfThisChat)) return;
    reconcile(list);
    const due = [...awaited.get().values()].filter((card) => isOfThisChat(card) && !card.isUnsure);
    const shows = ({ ID, status }: IMMessage, card: PendingRedpacketCard) =>
      card.redpacketId === ID && statusOf(card) === status;
    const over = standing.filter((message) => !due.some((card) => shows(message, card)));
    const missing = due
      .filter((card) => !standing.some((message) => shows(message, card)))
      .flatMap(messageOf);
    if (over.length + missing.length === 0) return;
    const { posted } = findWaitingNews(list, (redpacketId) =>
      over.some(({ ID }) => ID === redpacketId),
    );
    const formerOf = new Map([...posted].map(([redpacketId, message]) => [message, redpacketId]));
    const left = list
      .filter((message) => !over.includes(message))
      .map((message) => {
        const inPlaceOf = formerOf.get(message);
        return inPlaceOf ? { ...message, inPlaceOf } : message;
      });
    TUIStore.update(StoreName.CHAT, 'messageList', [...left, ...missing]);
  }

  /** Asks the service for the state of the red packets; cards without an answer go on waiting. */
  async function refreshCards(cards: Iterable<StoredCard>): Promise<void> {
    const ask = async (card: StoredCard) => {
      const { redpacketId } = card;
      const known = awaited.get().get(redpacketId);
      const query = { ...redpacketCardQuery(redpacketId), staleTime: 0 };
      const packet = await queryClient.fetchQuery(query).catch(() => undefined);
      const isNews = known !== awaited.get().get(redpacketId);
      if (!isHere() || isNews) return;
      const status = packet === undefined ? 'created' : packet?.status;
      if (status === 'created') change(redpacketId, { ...card, state: 'confirming' });
      else if (status === 'failed') change(redpacketId, { ...card, state: 'failed' });
      else if (status === 'funded') {
        const isUnsure = known ? known.isUnsure : true;
        change(redpacketId, { ...card, state: 'syncing', isUnsure });
      } else change(redpacketId);
    };
    await Promise.all([...cards].map(ask));
    if (isHere()) place();
  }

  // Cards of the last run of the app: their chats may have them by now, further back than is loaded.
  void recordOf(me)
    .read()
    .then((stored) => {
      if (!isHere()) return undefined;
      const all = stored?.cards ?? [];
      // They say so until the user deletes them: the service may know nothing of a payment that it has refused.
      for (const card of all.filter(isFailed)) change(card.redpacketId, card);
      return refreshCards(all.filter((card) => !isFailed(card)));
    });

  return {
    of: (redpacketId: string) => awaited.get().get(redpacketId),
    all: () => awaited.get().values(),
    subscribe: awaited.subscribe,
    change,
    reconcile,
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
  const isMeant = (card: PendingRedpacketCard) =>
    !isFailed(card) && (redpacketIds?.includes(card.redpacketId) ?? true);
  const own = cards();
  void own?.refreshCards([...own.all()].filter(isMeant));
}

/** Whether the chain still has to take the payment, so that nothing of it can be in its chat yet. */
export const isBeingPaid = (redpacketId: string): boolean =>
  cards()?.of(redpacketId)?.state === 'confirming';

/** Resolves once a red packet is paid, or can't be paid any more. */
export const whenRedpacketDecided = (redpacketId: string): Promise<void> =>
  new Promise((resolve) => {
    const own = cards();
    const look = () => {
      if (own?.of(redpacketId)?.state === 'confirming') return;
      stop?.();
      resolve();
    };
    const stop = own?.subscribe(look);
    look();
  });

/** Takes note of cards and failures that the service tells of, in whatever chat. */
export function reconcilePendingRedpacketCards(messages: readonly IMMessage[]): void {
  cards()?.reconcile(messages);
  cards()?.place();
}

/** Removes a waiting card, as when the sender has deleted it. */
export function removePendingRedpacketCard(redpacketId: string): void {
  const own = cards();
  if (!own?.of(redpacketId)) return;
  own.change(redpacketId);
  own.place();
}

/** Removes what a cleared chat may have posted already. */
export function clearPendingRedpacketCards(conversationID: string): void {
  const isMeant = (card: PendingRedpacketCard) =>
    card.conversationID === conversationID && !isBeingPaid(card.redpacketId);
  const cleared = [...(cards()?.all() ?? [])].filter(isMeant);
  for (const { redpacketId } of cleared) removePendingRedpacketCard(redpacketId);
}

/** The chain has the payment, and its chat has no card yet: the waiting one says so. */
export function showSyncingRedpacketCard(redpacketId: string): void {
  const own = cards();
  const card = own?.of(redpacketId);
  if (!card || isFailed(card) || (card.state === 'syncing' && !card.isUnsure)) return;
  own?.change(redpacketId, { ...card, state: 'syncing', isUnsure: false });
  own?.place();
}

paymentNews.subscribe(() => {
  const own = cards();
  const { funding, is } = paymentNews.get() ?? {};
  const { redpacketId = '', conversationID, card: data } = funding ?? {};
  const known = own?.of(redpacketId);
  if (is === 'dropped') removePendingRedpacketCard(redpacketId);
  else if (known && is === 'refused') own?.change(redpacketId, { ...known, state: 'failed' });
  else if (conversationID && data && !known && is === 'reported') {
    if (TUIStore.getMessageModel(redpacketId)) return;
    const isOpen = conversationID === readCurrentConversationID();
    // With a slow clock the card would stand above messages that are already shown.
    const newest = isOpen ? (readChatStoreMessageList().at(-1)?.time ?? 0) : 0;
    const time = Math.max(Math.floor(Date.now() / 1000), newest);
    own?.change(redpacketId, { redpacketId, conversationID, data, time, state: 'confirming' });
  }
  own?.place();
});
