import * as z from 'zod/mini';
import { listenToChat } from '@/foundation/chat/chatClient';
import { formatConversationLastMessagePreview } from '@/chat/kinds/preview';
import { t } from '@/foundation/i18n/texts';
import { count, filledText, flag, listOf, text } from '@/foundation/schemas/schemas';
import { whileSignedIn, withAccount } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { Conversation, ChatConversation } from '@/platform/im/models/conversations';
import { isGroupConversation } from '@/platform/im/conversationIds';
import {
  forgetRetainedConversation,
  retainConversationList,
  retainedBy,
  subscribeConversationRetention,
  getRetainedConversationList,
} from './conversationRetention';

/** As much of a chat as its row needs. */
const keptChat = z.object({
  id: filledText,
  name: text,
  avatar: text,
  line: text,
  time: count,
  /** Of the last message: whoever deletes the chat before the line is there means what was there. */
  sequence: count,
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
const warn = (error: unknown) => console.warn('[chat] list not kept', error);

/** Deletes the stored list at the end of a session, so that the next user of this device can't read it. */
const ownerNow = withAccount(
  (me) => me,
  (me) => void listOfChats(me).remove().catch(warn),
);

const MOST = 200;
const LONGEST_LINE = 120;
/** The list comes in pages; after this pause it is complete. */
const SETTLES_MS = 1000;

function toKept(chat: ChatConversation): KeptChat {
  const { conversationID: id, lastMessage, unreadCount, isPinned, isMuted, ending } = chat;
  return {
    id,
    name: chat.getShowName(),
    avatar: chat.getAvatar(),
    line: formatConversationLastMessagePreview(
      { rawText: chat.getLastMessage('text'), lastMessage },
      t,
    ).slice(0, LONGEST_LINE),
    time: lastMessage?.lastTime ?? 0,
    sequence: lastMessage?.lastSequence ?? 0,
    unread: unreadCount,
    isPinned,
    isMuted,
    ending,
  };
}

function fromKept(chat: KeptChat, me: string): ChatConversation {
  const { id, name, avatar, line, time, sequence, unread, isPinned, isMuted, ending } = chat;
  const type = isGroupConversation(id) ? TYPES.CONV_GROUP : TYPES.CONV_C2C;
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
      lastSequence: sequence,
      fromAccount: me,
      nick: '',
      nameCard: '',
      type: TYPES.MSG_TEXT,
      payload: { text: line },
      messageForShow: line,
      isRevoked: false,
      isPeerRead: false,
    },
    ending,
    ...(isGroupConversation(id)
      ? { groupProfile: { groupID: peer, name, avatar, type: TYPES.GRP_WORK, memberCount: 0 } }
      : { userProfile: { userID: peer, nick: name, avatar } }),
  };
  // The stored preview already names its sender.
  return Object.assign(TUIStore.conversationOf(conversation), { getLastMessage: () => line });
}

const listed = () => TUIStore.getData(StoreName.CONV, 'conversationList');

/** Conversations that the service no longer lists were deleted or left on another device. */
function forgetMissing(me: string): void {
  if (!TUIStore.getData(StoreName.CONV, 'isConversationListRead')) return;
  const isListed = new Set(listed().map(({ conversationID }) => conversationID));
  for (const id of retainedBy(me).keys()) if (!isListed.has(id)) forgetRetainedConversation(id);
}

async function restore(me: string, isHere: () => boolean): Promise<void> {
  const { chats } = (await listOfChats(me).read()) ?? { chats: [] };
  if (!isHere()) return;
  const known = new Set([...retainedBy(me).keys(), ...listed().map((one) => one.conversationID)]);
  const missing = chats.filter(({ id }) => !known.has(id));
  retainConversationList(
    me,
    missing.map((chat) => fromKept(chat, me)),
  );
}

function save(me: string): Promise<void> {
  const chats = getRetainedConversationList(listed(), retainedBy(me))
    .map(toKept)
    .sort((a, b) => b.time - a.time);
  return listOfChats(me)
    .write({ chats: chats.slice(0, MOST) })
    .catch(warn);
}

/** Stores the list of chats for the next start, which may be offline. */
export function keepChats(): (() => void) | undefined {
  const me = ownerNow();
  if (!me) return undefined;
  const isHere = whileSignedIn();
  let isRestored = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const saveListedChats = () => {
    if (!isRestored || !isHere()) return;
    forgetMissing(me);
    void save(me);
  };
  const scheduleSave = () => {
    clearTimeout(timer);
    timer = setTimeout(saveListedChats, SETTLES_MS);
  };
  void restore(me, isHere).then(() => {
    isRestored = true;
    scheduleSave();
  });
  const ends = [
    TUIStore.watch(StoreName.CONV, { conversationList: scheduleSave }),
    subscribeConversationRetention(scheduleSave),
    listenToChat({ [EVENT.SDK_READY]: scheduleSave }),
  ];
  return () => {
    clearTimeout(timer);
    ends.forEach((end) => end());
    if (isRestored && isHere()) void save(me);
  };
}
