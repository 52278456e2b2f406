import * as z from 'zod/mini';
import { filledText, listOf, readAs, text, type Schema } from '@/foundation/schemas/schemas';
import { accountRecord, type RecordForm } from '@/foundation/storage/storedRecord';

/** Where a message stands in its conversation. */
const marker = z.object({
  messageID: z.catch(z.optional(filledText), undefined),
  sequence: z.number().check(z.nonnegative()),
});

const task = z.object({
  redpacketId: filledText,
  /** "" as long as nobody has told to which chat the red packet went. */
  conversationID: text,
  /** Milliseconds. */
  createdAt: z.catch(z.number(), 0),
  /** The newest message before the payment: the card is newer. */
  anchor: z.catch(z.optional(marker), undefined),
  /**
   * "tim-confirmed": its chat has the card, and shows it when it is opened. "parse-miss": a message speaks of the red
   * packet, and can't be read as its card.
   */
  state: z.catch(z.enum(['active-scan', 'tim-confirmed', 'parse-miss']), 'active-scan'),
  confirmedMessage: z.catch(z.optional(marker), undefined),
});
/** A red packet that was paid for, and whose card isn't in its chat yet as far as this phone knows. */
export type RedpacketSyncTask = z.infer<typeof task>;

const plan = z.object({
  conversationID: filledText,
  /** The newest message that was looked at. */
  latestHead: z.number(),
  /** The oldest message down to which the cards may stand. */
  lowerBound: z.number(),
  /** Stretches of the history that nobody has looked through yet, the newest first. */
  gaps: z.array(z.object({ nextReqMessageID: filledText, stopAt: z.number() })),
});
/** How far the history of a chat was looked through for the cards of its tasks. */
export type ConversationScanPlan = z.infer<typeof plan>;

const table = <T>(row: Schema<T>): RecordForm<T[]> => ({
  read: (stored) => readAs(listOf(row), JSON.parse(stored)),
  write: (rows) => JSON.stringify(rows),
});
const tasksOf = accountRecord('vorna_redpacket_sync_tasks', table(task));
const plansOf = accountRecord('vorna_conversation_scan_plans', table(plan));

/** What is looked for, and how far; both survive a restart. */
export function openScannerTables(me: string, isHere: () => boolean) {
  const tasks = new Map<string, RedpacketSyncTask>();
  const plans = new Map<string, ConversationScanPlan>();
  const loading = Promise.all([tasksOf(me).load(), plansOf(me).load()])
    .then(([storedTasks = [], storedPlans = []]) => {
      // What has been paid for meanwhile is newer.
      for (const one of storedTasks) {
        if (!tasks.has(one.redpacketId)) tasks.set(one.redpacketId, one);
      }
      for (const one of storedPlans) {
        if (!plans.has(one.conversationID)) plans.set(one.conversationID, one);
      }
    })
    .catch((error: unknown) => console.warn('[redpacket] no earlier cards to look for', error));
  const tasksIn = (conversationID: string) =>
    [...tasks.values()].filter((one) => one.conversationID === conversationID);

  return {
    tasks,
    plans,
    loading,
    isHere,
    tasksIn,
    async save(): Promise<void> {
      await loading;
      // A plan ends with its last task.
      for (const id of [...plans.keys()]) if (tasksIn(id).length === 0) plans.delete(id);
      if (!isHere()) return;
      await Promise.all([
        tasksOf(me).update(() => (tasks.size > 0 ? [...tasks.values()] : undefined)),
        plansOf(me).update(() => (plans.size > 0 ? [...plans.values()] : undefined)),
      ]).catch((error: unknown) => console.warn('[redpacket] cards to look for not kept', error));
    },
  };
}
export type ScannerTables = ReturnType<typeof openScannerTables>;
