import * as z from 'zod/mini';
import { groupEnding, type GroupEnding } from './groupEnding';
import { withEveryChat } from '@/foundation/chat/chatService';
import { formatConversationLastMessagePreview } from '@/chat/kinds/preview';
import { createStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { count, filledText, flag, listOf, text } from '@/foundation/schemas/schemas';
import { myId, whileHere } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { TUIChatEngine, TUIStore } from '@/platform/im/engine';
import type { Conversation, ConversationModel } from '@/platform/im/models';
import {
  forgetRetainedConversation,
  retainConversationList,
  retainedBy,
  watchRetained,
  withRetained,
} from './retention';

/** As much of a chat as its row needs. */
const keptChat = z.object({
  id: filledText,
  name: text,
  avatar: text,
  line: text,
  time: count,
  unread: count,
  isPinned: flag,
  isMuted: flag,
  ending: z.catch(z.optional(z.enum(['dissolved', 'removed'])), undefined),
});
type KeptChat = z.infer<typeof keptChat>;

const listOfChats = accountRecord(
  'vorna_chat_list_v1',
  recordBy(z.object({ chats: listOf(keptChat) })),
);

const MOST = 200;
const LONGEST_LINE = 120;
/** The list comes in pages; what is missing after this long is not in it. */
const SETTLES_MS = 3000;

/** Groups that are over for me. They stay in the list until I delete them. */
export const endedGroups = createStore<ReadonlyMap<string, GroupEnding>>(new Map());

const isGroup = (id: string) => id.startsWith(TYPES.CONV_GROUP);

function toKept(chat: ConversationModel): KeptChat {
  const { conversationID: id, lastMessage, unreadCount, isPinned, isMuted } = chat;
  return {
    id,
    name: chat.getShowName(),
    avatar: chat.getAvatar(),
    line: formatConversationLastMessagePreview(
      { rawText: chat.getLastMessage('text'), lastMessage },
      t,
    ).slice(0, LONGEST_LINE),
    time: lastMessage?.lastTime ?? 0,
    unread: unreadCount,
    isPinned,
    isMuted,
    ending: endedGroups.get().get(id),
  };
}

function fromKept(chat: KeptChat, me: string): ConversationModel {
  const { id, name, avatar, line, time, unread, isPinned, isMuted } = chat;
  const type = isGroup(id) ? TYPES.CONV_GROUP : TYPES.CONV_C2C;
  const peer = id.slice(type.length);
  const conversation: Conversation = {
    conversationID: id,
    type,
    unreadCount: unread,
    markList: [],
    isPinned,
    isMuted,
    messageRemindType: isMuted ? TYPES.MSG_REMIND_ACPT_NOT_NOTE : TYPES.MSG_REMIND_ACPT_AND_NOTE,
    groupAtInfoList: [],
    draftText: '',
    remark: '',
    lastMessage: {
      lastTime: time,
      lastSequence: 0,
      fromAccount: me,
      nick: '',
      nameCard: '',
      type: TYPES.MSG_TEXT,
      payload: { text: line },
      messageForShow: line,
      isRevoked: false,
      isPeerRead: false,
    },
    ...(isGroup(id)
      ? { groupProfile: { groupID: peer, name, avatar, type: TYPES.GRP_WORK, memberCount: 0 } }
      : { userProfile: { userID: peer, nick: name, avatar } }),
  };
  // The line names its sender already.
  return Object.assign(TUIStore.conversationOf(conversation), { getLastMessage: () => line });
}

const listed = () => TUIStore.getData(StoreName.CONV, 'conversationList');

/** Finds out what became of the chats that the service no longer lists. */
async function lookAtMissing(me: string, restored: ReadonlySet<string>): Promise<void> {
  const { chat } = TUIChatEngine.getContext();
  if (!chat?.isReady() || listed().length === 0) return;
  const isListed = new Set(listed().map(({ conversationID }) => conversationID));
  const ended = new Map([...endedGroups.get()].filter(([id]) => !isListed.has(id)));
  for (const id of retainedBy(me).keys()) {
    if (isListed.has(id) || ended.has(id)) continue;
    const ending = isGroup(id) ? await groupEnding(chat, id) : restored.has(id) && 'deleted';
    if (ending === 'deleted') forgetRetainedConversation(id);
    else if (ending) ended.set(id, ending);
  }
  if (myId() === me) endedGroups.set(ended);
}

/** Gives the ids of those that only the device has. */
async function restore(me: string, isHere: () => boolean): Promise<ReadonlySet<string>> {
  const { chats } = (await listOfChats(me).read()) ?? { chats: [] };
  if (!isHere()) return new Set();
  endedGroups.set(new Map(chats.flatMap(({ id, ending }) => (ending ? [[id, ending]] : []))));
  const known = new Set([...retainedBy(me).keys(), ...listed().map((one) => one.conversationID)]);
  const missing = chats.filter(({ id }) => !known.has(id));
  retainConversationList(
    me,
    missing.map((chat) => fromKept(chat, me)),
  );
  return new Set(missing.map(({ id }) => id));
}

function save(me: string, isHere: () => boolean): Promise<void> {
  const chats = withRetained(listed(), retainedBy(me))
    .map(toKept)
    .sort((a, b) => b.time - a.time);
  const ended = chats.filter(({ ending }) => ending);
  // Whoever uses this device next reads nothing of what was said.
  const others = isHere() ? chats.filter(({ ending }) => !ending).slice(0, MOST) : [];
  return listOfChats(me)
    .write({ chats: [...ended, ...others] })
    .catch((error: unknown) => console.warn('[chat] list not kept', error));
}

/**
 * Keeps the list of chats for the next start, which may find no line to the service, and in it the groups that
 * have ended.
 */
export function keepChats(): (() => void) | undefined {
  const me = myId();
  if (!me) return undefined;
  const isHere = whileHere();
  let restored: ReadonlySet<string> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = async () => {
    try {
      if (restored) await lookAtMissing(me, restored);
    } catch (error) {
      console.warn('[chat] missing chats not looked at', error);
    }
    if (restored && isHere()) await save(me, isHere);
  };
  const lookSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(() => void look(), SETTLES_MS);
  };
  void restore(me, isHere).then((ids) => {
    restored = ids;
    lookSoon();
  });
  const ends = [
    TUIStore.watch(StoreName.CONV, { conversationList: lookSoon }),
    watchRetained(lookSoon),
    withEveryChat((chat) => {
      chat.on(EVENT.SDK_READY, lookSoon);
      return () => chat.off(EVENT.SDK_READY, lookSoon);
    }),
  ];
  return () => {
    clearTimeout(timer);
    ends.forEach((end) => end());
    if (restored) void save(me, isHere);
    endedGroups.set(new Map());
  };
}
