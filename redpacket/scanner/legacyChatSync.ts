/*
 * Collects the search tasks left under an older storage key and hands them over once: records that
 * held something are removed after all have been read, so a second call finds nothing there.
 */
import * as z from 'zod/mini';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { filledText, listOf, readAs, text } from '@/foundation/schemas/schemas';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { myId } from '@/foundation/session/perAccount';
import { authUserScope } from '@/foundation/session/session.types';
import { accountRecord, deviceRecord, type RecordForm } from '@/foundation/storage/storedRecord';

/**
 * A task without a date gets 0, so resumeAllRedpacketScanners doesn't count it as just paid.
 */
const sought = z.object({
  redpacketId: filledText,
  conversationID: text,
  chatId: text,
  chatType: z.catch(z.enum(['group', 'c2c']), 'c2c'),
  createdAt: z.catch(z.number(), 0),
  anchor: z.catch(z.optional(z.object({ sequence: z.number() })), undefined),
});

/** A single one stands without a list around it. */
const form: RecordForm<z.infer<typeof sought>[]> = {
  read: (stored) => readAs(listOf(sought), [JSON.parse(stored)].flat()),
  write: (all) => JSON.stringify(all),
};
const NAME = 'vorna_pending_redpacket_chat_sync';

/** The cards that earlier versions were looking for: of this account, and of whoever used the device first. */
export async function takeLegacyRedpacketChatSyncTasks() {
  const me = myId();
  if (!me) return [];
  // Both names may be the same; the set keeps one record from being read twice.
  const places = [...new Set([authUserScope(currentAuthRef.current) ?? me, me])];
  const records = [...places.map(accountRecord(NAME, form)), deviceRecord(NAME, form)];
  const found = await Promise.all(records.map((record) => record.read()));
  // Positions in found match those in records, so only records that gave something are removed.
  await Promise.all(records.filter((_one, at) => found[at]).map((record) => record.remove()));
  return found.flatMap((all) =>
    (all ?? []).map(({ chatId, chatType, conversationID, ...task }) => ({
      ...task,
      conversationID: conversationID || buildChatConversationID(chatId, chatType),
    })),
  );
}
