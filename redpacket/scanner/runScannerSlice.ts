import {
  alignCurrentConversationLatest,
  readChatStoreMessageList,
} from '@/chat/history/currentConversation';
import type { RedpacketDetailRecord } from '@/foundation/api/redpackets';
import { queryClient } from '@/foundation/query/queryClient';
import { isInForeground } from '@/platform/device/appState';
import { TYPES } from '@/platform/im/constants';
import { cardRecordOf } from '@/platform/im/customPayload';
import type { IMMessage } from '@/platform/im/models/messages';
import { parseRedpacketTipPayload } from '@/redpacket/cards/cardPayloads';
import { redpacketCardQuery } from '@/redpacket/cards/cardQuery';
import {
  reconcilePendingRedpacketCards,
  removePendingRedpacketCard,
  showSyncingRedpacketCard,
} from '@/redpacket/cards/pendingRedpacketCards';
import { findWaitingNews } from '@/redpacket/cards/waitingNews';
import { afterNewestPage, afterOlderPage, lowerBoundOf } from './scanPlan';
import {
  bringIntoOpenChat,
  fetchConversationMessagePage,
  isOpenConversation,
  lacksMessage,
} from './scannedPages';
import type { RedpacketSyncTask, ScannerTables } from './scannerTables';

const SCAN_MAX_PAGES_PER_SLICE = 4;
const SCAN_MAX_WALL_MS_PER_SLICE = 1500;
/** A payment under way may be confirmed at any moment. */
const UNPAID_FRESH_MS = 1000;
const DETAIL_CHECK_MIN_INTERVAL_MS = 30_000;

/** The money goes back to its giver: there will be no card, or it is of no use any more. */
const ENDED = ['failed', 'cancelled', 'expired', 'refunded'];

const statusOf = (packet?: RedpacketDetailRecord | null) => packet?.status.trim().toLowerCase();
const knownOf = (redpacketId: string) =>
  queryClient.getQueryData(redpacketCardQuery(redpacketId).queryKey);

/** Somebody has opened it, so its card was posted. */
const isOpened = (packet?: RedpacketDetailRecord | null): boolean =>
  statusOf(packet) === 'completed' || (packet?.claimedCount ?? 0) > 0;

/** The cards to look for. Where nothing tells how far back one may be, only an open chat is worth the way. */
export const soughtIn = (tables: ScannerTables, conversationID: string): RedpacketSyncTask[] =>
  tables
    .tasksIn(conversationID)
    .filter(
      ({ state, anchor }) =>
        state !== 'tim-confirmed' && (anchor !== undefined || isOpenConversation(conversationID)),
    );

/**
 * Ends what is over by the service's word, and for a chat that has just read its newest page (`isAligned`) what was
 * posted: the user comes to it by scrolling. Gives false while the chain has none of the other payments.
 */
async function canBePosted(
  tables: ScannerTables,
  sought: readonly RedpacketSyncTask[],
  isAligned: boolean,
): Promise<boolean> {
  const ask = async ({ redpacketId }: RedpacketSyncTask) => {
    const isUnpaid = statusOf(knownOf(redpacketId)) === 'created';
    const staleTime = isUnpaid ? UNPAID_FRESH_MS : DETAIL_CHECK_MIN_INTERVAL_MS;
    const query = { ...redpacketCardQuery(redpacketId), staleTime };
    // Without an answer it may have been posted.
    const packet = await queryClient.fetchQuery(query).catch(() => undefined);
    const status = statusOf(packet) ?? '';
    const isPosted = isAligned && isOpened(packet);
    if (isPosted) removePendingRedpacketCard(redpacketId);
    // The service shows it to its giver in any case, unless it knows none such.
    const isOver = packet === null || ENDED.includes(status) || isPosted;
    if (isOver) tables.tasks.delete(redpacketId);
    return !isOver && status !== 'created';
  };
  return (await Promise.all(sought.map(ask))).includes(true);
}

/** Names the red packet, but is nothing that this version can read. */
function isUnreadableCard(message: IMMessage, redpacketId: string): boolean {
  // Without a sequence it is the waiting card itself.
  if (message.type !== TYPES.MSG_CUSTOM || message.sequence === undefined) return false;
  const words = JSON.stringify([message.payload, message.cloudCustomData]).toLowerCase();
  // Whole: some services count their red packets.
  const isNamed = words.split(/[^\w-]+/).includes(redpacketId.toLowerCase());
  return words.includes('redpacket') && isNamed && !parseRedpacketTipPayload(cardRecordOf(message));
}

/** Notes what some messages say of the cards that are looked for. */
export function inspectMessages(
  { tasks }: Pick<ScannerTables, 'tasks'>,
  sought: readonly RedpacketSyncTask[],
  messages: readonly IMMessage[],
): void {
  const isSought = (id: string) => sought.some(({ redpacketId }) => redpacketId === id);
  const { posted, failed } = findWaitingNews(messages, isSought);
  for (const task of sought) {
    const { redpacketId } = task;
    const card = posted.get(redpacketId);
    if (failed.has(redpacketId)) tasks.delete(redpacketId);
    else if (card?.sequence !== undefined) {
      task.state = 'tim-confirmed';
      task.confirmedMessage = { messageID: card.ID, sequence: card.sequence };
      bringIntoOpenChat(card);
    } else if (messages.some((message) => isUnreadableCard(message, redpacketId))) {
      task.state = 'parse-miss';
    }
  }
  reconcilePendingRedpacketCards(messages);
}

/** The chat was looked through in vain, from its newest message back to the payments. */
function concludeSearch({ tasks }: ScannerTables, missing: readonly RedpacketSyncTask[]): void {
  for (const { redpacketId } of missing) {
    const packet = knownOf(redpacketId);
    if (isOpened(packet)) {
      // The user has deleted the card on another device.
      tasks.delete(redpacketId);
      removePendingRedpacketCard(redpacketId);
    } else if (statusOf(packet) === 'funded') showSyncingRedpacketCard(redpacketId);
  }
}

/** Shows the cards in the open chat that were found while it was closed. */
async function presentConfirmedCards(tables: ScannerTables, conversationID: string) {
  for (const { redpacketId, state, confirmedMessage } of tables.tasksIn(conversationID)) {
    if (!isOpenConversation(conversationID)) return;
    if (state !== 'tim-confirmed' || !confirmedMessage) continue;
    const { messageID: ID = '', sequence } = confirmedMessage;
    if (lacksMessage({ ID, conversationID, sequence })) {
      const page = await fetchConversationMessagePage(conversationID, `${sequence + 1}`, 1);
      // Another one stands there if the user has deleted the card.
      page.messageList.filter((message) => message.ID === ID).forEach(bringIntoOpenChat);
    }
    tables.tasks.delete(redpacketId);
  }
}

/**
 * One look at a chat: at its newest messages, and from there at what nobody has looked through yet. "unpaid": there can't
 * be a card yet.
 */
export async function runScannerSlice(
  tables: ScannerTables,
  conversationID: string,
  isEntering: boolean,
): Promise<'found' | 'missing' | 'unpaid'> {
  const startedAt = Date.now();
  const sought = () => soughtIn(tables, conversationID);
  const inspect = (messages: readonly IMMessage[]) => inspectMessages(tables, sought(), messages);
  // Each wait may end with the app out of sight, or with somebody else signed in: they must not ask for these chats.
  const mayRead = () => tables.isHere() && isInForeground();
  if (!mayRead()) return 'missing';
  const isOpening = isEntering && isOpenConversation(conversationID);
  // A chat that opens reads its newest page anyway: this waits for the same one.
  if (isOpening) await alignCurrentConversationLatest(conversationID);
  if (mayRead() && isOpenConversation(conversationID)) inspect(readChatStoreMessageList());
  const isPaid = await canBePosted(tables, sought(), isOpening);
  if (!mayRead()) return 'missing';
  if (isPaid) {
    const bounds = { conversationID, lowerBound: lowerBoundOf(sought()) };
    const newest = await fetchConversationMessagePage(conversationID);
    inspect(newest.messageList);
    let plan = afterNewestPage(tables.plans.get(conversationID), newest, bounds);
    for (let pages = 1; pages < SCAN_MAX_PAGES_PER_SLICE && sought().length > 0; pages += 1) {
      const [gap] = plan.gaps;
      const isLate = Date.now() - startedAt >= SCAN_MAX_WALL_MS_PER_SLICE;
      if (!gap || isLate || !mayRead()) break;
      const older = await fetchConversationMessagePage(conversationID, gap.nextReqMessageID);
      inspect(older.messageList);
      plan = afterOlderPage(plan, older);
    }
    tables.plans.set(conversationID, plan);
    if (plan.gaps.length === 0) concludeSearch(tables, sought());
  }
  await presentConfirmedCards(tables, conversationID);
  if (sought().length === 0) return 'found';
  return isPaid ? 'missing' : 'unpaid';
}
