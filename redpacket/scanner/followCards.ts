import { listenToChat } from '@/foundation/chat/chatClient';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { redpacketQuery } from '@/foundation/api/redpackets';
import { queryClient } from '@/foundation/query/queryClient';
import { withAccount } from '@/foundation/session/perAccount';
import { onForegroundChange } from '@/platform/device/appState';
import type { IMChatEvents } from '@/platform/im/client/chat.types';
import { EVENT, StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { findWaitingNews } from '@/redpacket/cards/waitingNews';
import { paymentNews } from '@/redpacket/funding/paymentNews';
import { createCardScanner, type ScannerWakeReason } from './cardScanner';
import type { RedpacketSyncTask } from './scannerTables';

/** Most services post the card within seconds. */
const FUND_FAST_WAKE_AT_MS = [1000, 3000, 8000];
/** So long after a payment its card is looked for in a closed chat, too, when the app comes back. */
const JUST_FUNDED_WAKE_WINDOW_MS = 60_000;

const scanner = withAccount(createCardScanner, (own) => own.rest());

/** Looks for the cards that this chat lacks, if it lacks any. */
export const wakeConversationScanner = (conversationID: string, reason: ScannerWakeReason) =>
  void scanner()?.wake(conversationID, reason);

type NewTask = Pick<RedpacketSyncTask, 'redpacketId' | 'conversationID'> &
  Partial<Pick<RedpacketSyncTask, 'anchor' | 'createdAt'>>;

/** Looks for the card of a red packet from now on, until its chat has it. */
export function registerRedpacketSyncTask(task: NewTask): void {
  const own = scanner();
  own?.tasks.set(task.redpacketId, { createdAt: Date.now(), ...task, state: 'active-scan' });
  void own?.save();
  for (const pause of FUND_FAST_WAKE_AT_MS) {
    setTimeout(() => wakeConversationScanner(task.conversationID, 'fund-fast'), pause);
  }
}

function removeRedpacketSyncTasks(redpacketIds: Iterable<string>): void {
  const own = scanner();
  const known = [...redpacketIds].filter((redpacketId) => own?.tasks.delete(redpacketId));
  if (known.length > 0) void own?.save();
}

function hearPayment(): void {
  const { funding, is } = paymentNews.get() ?? {};
  if (!funding) return;
  const { redpacketId, conversationID = '', anchor: sequence } = funding;
  if (is !== 'reported') removeRedpacketSyncTasks([redpacketId]);
  // Each try to report it tells of it again.
  else if (!scanner()?.tasks.has(redpacketId)) {
    const anchor = sequence === undefined ? undefined : { sequence };
    registerRedpacketSyncTask({ redpacketId, conversationID, anchor });
  }
}

/** What the service tells of stands in the lists already: nothing has to be read for it. */
function hearMessages({ data }: { data: readonly IMMessage[] }): void {
  const own = scanner();
  if (!own?.tasks.size) return;
  const { posted, failed } = findWaitingNews(data, (redpacketId) => own.tasks.has(redpacketId));
  removeRedpacketSyncTasks([...posted.keys(), ...failed]);
}

/** What the user has deleted is no longer looked for. */
function hearDeleted({ data }: IMChatEvents[typeof EVENT.MESSAGE_DELETED]): void {
  const { conversationID, IDs } = data;
  const gone = (scanner()?.tasksIn(conversationID) ?? []).filter(
    ({ redpacketId, confirmedMessage }) =>
      !IDs || [redpacketId, confirmedMessage?.messageID ?? ''].some((ID) => IDs.includes(ID)),
  );
  removeRedpacketSyncTasks(gone.map(({ redpacketId }) => redpacketId));
}

const forgetConversations = (conversationIDs: readonly string[]) =>
  removeRedpacketSyncTasks(
    conversationIDs.flatMap((id) =>
      (scanner()?.tasksIn(id) ?? []).map(({ redpacketId }) => redpacketId),
    ),
  );

/** Records of earlier versions may not say which chat a red packet went to: the service does. */
async function fillConversations(): Promise<void> {
  for (const task of scanner()?.tasksIn('') ?? []) {
    const query = redpacketQuery(task.redpacketId);
    const packet = await queryClient.fetchQuery(query).catch(() => undefined);
    if (packet?.chatId && packet.chatType) {
      task.conversationID = buildChatConversationID(packet.chatId, packet.chatType);
    }
  }
}

/** After a start and each return to the app: the open chat, and those where a card must come any moment. */
async function resumeAllRedpacketScanners(): Promise<void> {
  const own = scanner();
  await own?.loading;
  await fillConversations();
  const open = readCurrentConversationID();
  const isJustFunded = ({ createdAt, state }: RedpacketSyncTask) =>
    state !== 'tim-confirmed' && Date.now() - createdAt <= JUST_FUNDED_WAKE_WINDOW_MS;
  const awaited = [...(own?.tasks.values() ?? [])].filter(isJustFunded);
  const ids = new Set([open, ...awaited.map(({ conversationID }) => conversationID)]);
  for (const id of ids) wakeConversationScanner(id, 'lifecycle');
}

/** Finds the cards of red packets wherever the chat service has left them, as long as somebody is signed in. */
export function followCards(): () => void {
  void resumeAllRedpacketScanners();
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
      [EVENT.CONVERSATION_DELETED]: ({ data }) => forgetConversations(data),
      // Groups that are over for the user stay in the list.
      [EVENT.CONVERSATION_LIST_UPDATED]: ({ data }) =>
        forgetConversations(
          data.filter(({ ending }) => ending).map(({ conversationID }) => conversationID),
        ),
    }),
    onForegroundChange((isInFront) =>
      isInFront ? void resumeAllRedpacketScanners() : scanner()?.rest(),
    ),
  ];
  return () => ends.forEach((end) => end());
}
