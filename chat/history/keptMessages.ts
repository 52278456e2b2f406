import * as z from 'zod/mini';
import { getIMChat, listenToChat } from '@/foundation/chat/chatClient';
import { filledText, listOf, readAs, type Schema } from '@/foundation/schemas/schemas';
import { withAccount } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { onForegroundChange } from '@/platform/device/appState';
import { EVENT, StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { createBatcher } from '@/foundation/flow/createBatcher';

const MOST_CHATS = 30;
const MOST_MESSAGES = 30;
/** In characters. */
const LONGEST_PAGE = 50_000;
const LONGEST_RECORD = 500_000;
const SAVE_PAUSE_MS = 30_000;
/** Recalls in quick succession are written together, which spares the phones of all readers. */
const FORGET_PAUSE_MS = 1000;

/** The number of chats at the top of the list whose messages are loaded after the start, before they are opened. */
const READ_AHEAD = 15;
const READ_AHEAD_PAUSE_MS = 3000;

/** A message as the service has sent it, with the fields that placing and drawing need. */
const keptMessage = z.looseObject({
  ID: filledText,
  conversationID: filledText,
  from: z.string(),
  type: filledText,
  payload: z.record(z.string(), z.unknown()),
  flow: z.enum(['in', 'out']),
  status: z.literal('success'),
  time: z.number(),
  sequence: z.number(),
}) as unknown as Schema<IMMessage>;
/** All or none: a history has no holes. */
const keptPage = z.array(keptMessage);

/** The messages of each chat are a text of their own, which is read when the chat is opened. */
const pagesRecord = accountRecord(
  'vorna_chat_pages_v1',
  recordBy(z.object({ pages: listOf(z.object({ id: filledText, messages: filledText })) })),
);

/** The content of a recalled message, as on the service. */
const RECALLED = { payload: { text: '' }, cloudCustomData: '' };

/** The newest messages, as many as fit. Unsent ones are stored elsewhere. */
function pageOf(messages: readonly IMMessage[]): string {
  const texts: string[] = [];
  let room = LONGEST_PAGE;
  for (const { localFile: _here, ...message } of [...messages].reverse()) {
    // A card whose payment has failed is only here, though it isn't on its way any more.
    if (message.status !== 'success' || message.sequence === undefined || message.isDeleted)
      continue;
    const text = JSON.stringify(message.isRevoked ? { ...message, ...RECALLED } : message);
    room -= text.length;
    if (room < 0) break;
    texts.unshift(text);
  }
  return texts.length > 0 ? `[${texts.join()}]` : '';
}

function messagesIn(page: string): IMMessage[] {
  try {
    return readAs(keptPage, JSON.parse(page)) ?? [];
  } catch {
    return [];
  }
}

function openPages(me: string, isHere: () => boolean) {
  /** By their chats, the last used ones last. */
  const pages = new Map<string, string>();
  const changed = new Set<string>();
  let saveTimer: ReturnType<typeof setTimeout> | undefined;

  const loading = pagesRecord(me)
    .read()
    .then((stored) => stored?.pages.forEach(({ id, messages }) => pages.set(id, messages)));

  /** The device has other pages than these. */
  let isChanged = false;
  const keep = (id: string, page: string) => {
    // Each return to the app reads the open chat again, mostly without news.
    if (pages.get(id) === page && [...pages.keys()].at(-1) === id) return;
    pages.delete(id);
    if (page) pages.set(id, page);
    isChanged = true;
  };

  function dropOldest(): void {
    let room = LONGEST_RECORD;
    [...pages].reverse().forEach(([id, page], place) => {
      room -= page.length;
      if (place >= MOST_CHATS || room < 0) pages.delete(id);
    });
  }

  async function save(): Promise<void> {
    clearTimeout(saveTimer);
    saveTimer = undefined;
    await loading;
    if (!isHere() || changed.size === 0) return;
    for (const id of changed) {
      const newest = TUIChatService.newest(id, MOST_MESSAGES);
      if (newest) keep(id, pageOf(newest));
    }
    changed.clear();
    if (!isChanged) return;
    isChanged = false;
    dropOldest();
    await pagesRecord(me)
      .write({ pages: [...pages].map(([id, messages]) => ({ id, messages })) })
      .catch((error: unknown) => console.warn('[chat] messages not kept', error));
  }

  const saveAtOnce = createBatcher<string>(() => void save(), FORGET_PAUSE_MS);

  function change(id: string): void {
    changed.add(id);
    saveTimer ??= setTimeout(() => void save(), SAVE_PAUSE_MS);
  }

  return {
    change,
    flush: () => void save(),
    /**
     * Recalled, deleted and cleared messages leave the device at once; a chat that isn't in memory loses its whole
     * page.
     */
    async forget(id: string) {
      await loading;
      if (!TUIChatService.newest(id, 1)) keep(id, '');
      changed.add(id);
      saveAtOnce.add([id]);
    },
    messagesOf: (id: string) => messagesIn(pages.get(id) ?? ''),
    /** Deletes the stored messages at the end of a session, so that the next user of this device can't read them. */
    end() {
      clearTimeout(saveTimer);
      saveAtOnce.cancel();
      pagesRecord(me)
        .remove()
        .catch((error: unknown) => console.warn('[chat] kept messages not removed', error));
    },
  };
}
const pagesNow = withAccount(openPages, ({ end }) => end());

/** Shows the stored messages of a chat before the service has answered. */
export function showKeptMessages(conversationID: string): void {
  if (TUIChatService.newest(conversationID, 1)) return;
  const messages = pagesNow()?.messagesOf(conversationID) ?? [];
  if (messages.length > 0) TUIChatService.restore(conversationID, messages);
}

/** Loads the chats at the top of the list, so that they open at once, and offline too. */
async function readAhead(): Promise<void> {
  const chats = TUIStore.getData(StoreName.CONV, 'conversationList').slice(0, READ_AHEAD);
  for (const { conversationID } of chats) {
    if (!getIMChat()?.isReady()) return;
    if (!TUIChatService.newest(conversationID, 1)) await TUIChatService.align(conversationID);
  }
}

/** Stores the newest messages of the chats for the next start, which may be offline. */
export function keepMessages(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const readSoon = () => {
    timer ??= setTimeout(() => {
      // If the connection broke meanwhile, its return brings the next try.
      readAhead()
        .catch((error: unknown) => console.warn('[chat] not read ahead', error))
        .finally(() => (timer = undefined));
    }, READ_AHEAD_PAUSE_MS);
  };
  const forget = (id: string) => void pagesNow()?.forget(id);
  const ends = [
    TUIChatService.followChanges((id) => pagesNow()?.change(id)),
    TUIStore.watch(StoreName.CONV, { conversationList: readSoon }),
    listenToChat({
      [EVENT.SDK_READY]: readSoon,
      [EVENT.MESSAGE_REVOKED]: ({ data }) => data.forEach((one) => forget(one.conversationID)),
      [EVENT.MESSAGE_DELETED]: ({ data }) => forget(data.conversationID),
      [EVENT.CONVERSATION_DELETED]: ({ data }) => data.forEach(forget),
    }),
    onForegroundChange((isInFront) => !isInFront && pagesNow()?.flush()),
  ];
  return () => {
    clearTimeout(timer);
    ends.forEach((end) => end());
  };
}
