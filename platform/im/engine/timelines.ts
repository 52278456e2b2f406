import { serialQueue } from '@/foundation/flow/serialQueue';
import type { MessagePage } from '@/platform/im/client/chat.types';
import type { MessageModels } from './messageModel';
import { compareMessages, placeMessages } from './messageOrder';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage } from '@/platform/im/models/messages';

/** The stretch of a conversation that is in memory: without holes, and reaching to its newest message. */
export interface Timeline {
  messages: ChatMessage[];
  byID: Map<string, ChatMessage>;
  /** The sequence before which the next older page begins; undefined before the first page is there. */
  cursor: string | undefined;
  isCompleted: boolean;
  /** After this sequence messages may be missing, though newer ones are here. */
  gapAfter?: number;
  /** From here on the messages are as the device had kept them, until the newest page is there. */
  keptFrom?: number;
  /** The newest of those: what is newer has come in since. */
  keptUpTo?: number;
  /** Loads one page at a time. */
  enqueue: ReturnType<typeof serialQueue>;
}

/** Closed conversations that open again without a wait, and how much of each is kept. */
const KEPT_CONVERSATIONS = 40;
const KEPT_MESSAGES = 60;

/** Cards that somebody looked up further back stand alone, before the stretch that pages have read. */
const isInStretch = ({ cursor }: Timeline, { sequence }: Pick<IMMessage, 'sequence'>): boolean =>
  sequence === undefined || sequence >= Number(cursor ?? 0);

/** The oldest message up to which pages have read. */
export const oldestRead = (timeline: Timeline): ChatMessage | undefined =>
  timeline.cursor === undefined
    ? undefined
    : timeline.messages.find(
        (message) => message.sequence !== undefined && isInStretch(timeline, message),
      );

const newestSequence = ({ messages }: Timeline): number =>
  messages.findLast(({ sequence }) => sequence !== undefined)?.sequence ?? 0;

type Page = Pick<MessagePage, 'messageList' | 'nextReqMessageID' | 'isCompleted'>;
export type Timelines = ReturnType<typeof createTimelines>;

/** `openID` names the conversation on the screen, which stays whatever is read beside it. */
export function createTimelines(models: MessageModels, openID: () => string) {
  // In the order of their last use.
  const timelines = new Map<string, Timeline>();

  const put = (timeline: Timeline, records: readonly IMMessage[]): boolean => {
    const removed: ChatMessage[] = [];
    const added = new Map<string, ChatMessage>();
    for (const record of records) {
      const known = added.get(record.ID) ?? timeline.byID.get(record.ID);
      // A send that ends after its message was deleted does not bring it back.
      if (known ? !isNews(known, record) : record.isDeleted) continue;
      if (known && !added.has(record.ID)) removed.push(known);
      added.set(record.ID, models.of(known ? carryOver(known, record) : record));
    }
    if (added.size === 0) return false;
    timeline.messages = placeMessages(timeline.messages, removed, [...added.values()]);
    for (const [ID, model] of added) timeline.byID.set(ID, model);
    return true;
  };

  const reset = (timeline: Timeline, messages: ChatMessage[]) => {
    timeline.messages = messages;
    timeline.byID = new Map(messages.map((message) => [message.ID, message]));
  };

  return {
    get: (conversationID: string) => timelines.get(conversationID),

    open(conversationID: string): Timeline {
      const timeline: Timeline = timelines.get(conversationID) ?? {
        messages: [],
        byID: new Map(),
        cursor: undefined,
        isCompleted: false,
        enqueue: serialQueue(),
      };
      timelines.delete(conversationID);
      timelines.set(conversationID, timeline);
      const oldest = [...timelines.keys()].find((key) => key !== openID());
      if (timelines.size > KEPT_CONVERSATIONS && oldest !== undefined) timelines.delete(oldest);
      return timeline;
    },

    /** Keeps the newest messages only; the older ones are read again when they are wanted. */
    close(conversationID: string) {
      const timeline = timelines.get(conversationID);
      if (!timeline) return;
      if (timeline.cursor === undefined) {
        // Messages may be missing between the restored ones and the next to come.
        delete timeline.keptFrom;
        return reset(
          timeline,
          timeline.messages.filter(({ status }) => status !== 'success'),
        );
      }
      const stretch = timeline.messages.filter((message) => isInStretch(timeline, message));
      const kept = stretch.slice(-KEPT_MESSAGES);
      // Pages go back from a sequence; a message on its way has none yet.
      const oldest = kept.find(({ sequence }) => sequence !== undefined)?.sequence;
      if (oldest === undefined || stretch.length === kept.length) return;
      reset(timeline, kept);
      timeline.cursor = String(oldest);
      timeline.isCompleted = false;
    },

    put,

    /** Shows what the device has kept, where nothing newer is known. */
    restore(timeline: Timeline, kept: readonly IMMessage[]): boolean {
      const isKnown = timeline.messages.some(({ sequence }) => sequence !== undefined);
      if (timeline.cursor !== undefined || isKnown || !put(timeline, kept)) return false;
      timeline.keptFrom = kept[0]?.sequence;
      timeline.keptUpTo = newestSequence(timeline);
      return true;
    },

    newestSequence: (conversationID: string) => {
      const timeline = timelines.get(conversationID);
      return timeline && newestSequence(timeline);
    },

    /** The newest messages; undefined while some may be missing, or be other than the service has them. */
    newest(conversationID: string, most: number): readonly ChatMessage[] | undefined {
      const timeline = timelines.get(conversationID);
      if (timeline?.cursor === undefined || timeline.gapAfter !== undefined) return undefined;
      return timeline.messages.slice(-most).filter((message) => isInStretch(timeline, message));
    },

    /** Takes a list that somebody else has composed, in our order and every message once. */
    adopt(timeline: Timeline, records: readonly IMMessage[]) {
      const list = [...new Map(records.map((record) => [record.ID, models.of(record)])).values()];
      reset(timeline, list.sort(compareMessages));
    },

    /** The service can't tell what was missed: what comes from now on lies behind a gap. */
    markGap(conversationID: string) {
      const timeline = timelines.get(conversationID);
      if (timeline) timeline.gapAfter ??= newestSequence(timeline);
    },

    /** Whether messages may be missing between what is here and this newest stretch. */
    isParted(timeline: Timeline, { messageList: [oldest], isCompleted }: Page): boolean {
      const { cursor, keptFrom, gapAfter } = timeline;
      if (isCompleted || oldest?.sequence === undefined) return false;
      // All messages kept on the device are loaded anew, or a recalled one would stay.
      if (cursor === undefined) return keptFrom !== undefined && oldest.sequence > keptFrom;
      // A newer one in common proves nothing: it may have come in live, behind the gap.
      return oldest.sequence > (gapAfter ?? newestSequence(timeline));
    },

    /** The newest messages from the service. Those that don't reach back to the known ones replace them. */
    align(timeline: Timeline, page: Page) {
      if (timeline.cursor === undefined || this.isParted(timeline, page)) {
        const told = new Set(page.messageList.map(({ ID }) => ID));
        const newest = page.messageList.at(-1)?.sequence ?? 0;
        // What has come in since the page was read stays.
        const isSince = ({ sequence = 0 }: IMMessage) =>
          sequence > Math.max(newest, timeline.keptUpTo ?? 0);
        reset(
          timeline,
          timeline.messages.filter(
            (one) => one.status !== 'success' || told.has(one.ID) || isSince(one),
          ),
        );
        timeline.cursor = page.nextReqMessageID;
        timeline.isCompleted = page.isCompleted;
      }
      delete timeline.gapAfter;
      delete timeline.keptFrom;
      put(timeline, page.messageList);
    },

    remove(timeline: Timeline, IDs: readonly string[]): boolean {
      const gone = IDs.flatMap((ID) => timeline.byID.get(ID) ?? []);
      if (gone.length === 0) return false;
      timeline.messages = placeMessages(timeline.messages, gone, []);
      for (const { ID } of gone) timeline.byID.delete(ID);
      return true;
    },

    /** Forgets everything but the open conversation. */
    forgetAllBut(conversationID: string) {
      for (const key of [...timelines.keys()]) if (key !== conversationID) timelines.delete(key);
    },
  };
}

const TOLD_FIELDS = [
  'status',
  'time',
  'sequence',
  'isRevoked',
  'isDeleted',
  'isPeerRead',
  'revoker',
  'nick',
  'nameCard',
  'avatar',
  'cloudCustomData',
  'progress',
  '_errorCode',
] as const satisfies readonly (keyof IMMessage)[];

function isNews(known: IMMessage, record: IMMessage): boolean {
  return (
    TOLD_FIELDS.some((field) => known[field] !== record[field]) ||
    (known.payload !== record.payload &&
      JSON.stringify(known.payload) !== JSON.stringify(record.payload))
  );
}

/** A page that was read before a recall or a read receipt must not take them back. */
function carryOver(known: ChatMessage, record: IMMessage): IMMessage {
  const next = record;
  next.isRevoked ||= known.isRevoked;
  next.revoker ??= known.revoker;
  next.isPeerRead ||= known.isPeerRead;
  next.localFile ??= known.localFile;
  next.inPlaceOf ??= known.inPlaceOf;
  return next;
}
