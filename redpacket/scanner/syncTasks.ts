import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { redpacketQuery } from '@/foundation/api/redpackets';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { queryClient } from '@/foundation/query/queryClient';
import { forSameAccount, withAccount } from '@/foundation/session/perAccount';
import { createCardScanner, type ScannerWakeReason } from './cardScanner';
import { takeLegacyRedpacketChatSyncTasks } from './legacyChatSync';
import type { RedpacketSyncTask } from './scannerTables';

/** Most services post the card within seconds. */
const FUND_FAST_WAKE_AT_MS = [1000, 3000, 8000];
/** So long after a payment its card is looked for in a closed chat, too, when the app comes back. */
const JUST_FUNDED_WAKE_WINDOW_MS = 60_000;

const scanner = withAccount(createCardScanner, (own) => own.rest());

/** Looks for the cards that this chat lacks, if it lacks any. */
export const wakeConversationScanner = (conversationID: string, reason: ScannerWakeReason): void =>
  void scanner()?.wake(conversationID, reason);

/** In the background nothing is read. */
export const restScanners = (): void => scanner()?.rest();

/** The cards that are looked for. */
export const redpacketSyncTasks = (): RedpacketSyncTask[] => [...(scanner()?.tasks.values() ?? [])];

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

export function removeRedpacketSyncTasks(redpacketIds: readonly string[]): void {
  const own = scanner();
  const removed = redpacketIds.filter((redpacketId) => own?.tasks.delete(redpacketId));
  if (removed.length > 0) void own?.save();
}

/** Records of earlier versions may not say which chat a red packet went to: the service does. */
async function fillConversations(): Promise<void> {
  for (const task of redpacketSyncTasks()) {
    if (task.conversationID) continue;
    const query = redpacketQuery(task.redpacketId);
    const packet = await queryClient.fetchQuery(query).catch(() => undefined);
    if (packet?.chatId && packet.chatType) {
      task.conversationID = buildChatConversationID(packet.chatId, packet.chatType);
    }
  }
}

/** Goes on with what earlier versions of the app were looking for. */
export async function takeOverLegacySyncTasks(): Promise<void> {
  try {
    const earlier = await forSameAccount(takeLegacyRedpacketChatSyncTasks);
    earlier.forEach(registerRedpacketSyncTask);
  } catch (error) {
    console.warn('[redpacket] earlier cards not taken over:', String(error));
  }
}

/** After a start and each return to the app: the open chat, and those where a card must come any moment. */
export async function resumeAllRedpacketScanners(): Promise<void> {
  await scanner()?.loading;
  await fillConversations();
  const awaited = redpacketSyncTasks().filter(
    ({ createdAt, state }) =>
      state !== 'tim-confirmed' && Date.now() - createdAt <= JUST_FUNDED_WAKE_WINDOW_MS,
  );
  const chats = awaited.map(({ conversationID }) => conversationID);
  for (const id of new Set([readCurrentConversationID(), ...chats])) {
    wakeConversationScanner(id, 'lifecycle');
  }
}
