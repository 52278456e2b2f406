import { getLiveMuteStatus, type LiveMuteStatus } from '@/foundation/api/live/audience';
import { AppError } from '@/foundation/errors/appError';
import { createStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { JoinedRoom } from '@/platform/rooms/rooms.types';
import { startPolling } from './startPolling';
import { createRateLimit } from './rateLimit';
import { decodeMessage, encodeMessage, MAX_CHAT_LENGTH } from './liveDataMessage';
import { findName, nameOf } from './withNames';

export interface LiveChatItem {
  id: string;
  from: string;
  nick: string;
  text: string;
  isAnchor: boolean;
  /** The time when the line was received, by this phone's clock. */
  at: number;
}

const MOST_LINES = 80;
/** The limit for one person in ten seconds, as in rooms with seats, so that nobody can flood the chat. */
const MOST_AT_ONCE = 10;
/** Delayed lines arrive together, so received ones have a higher limit. */
const MOST_HEARD_AT_ONCE = 15;
const MUTE_STATUS_POLL_MS = 4000;
/** A crowd's lines are drawn together. */
const GATHER_MS = 100;
const LIKES_EVERY_MS = 250;

export type ChatFailure = 'busy' | 'kicked' | 'muted' | 'notReady' | 'tooMuch';
const chatError = (reason: ChatFailure) => new AppError(reason, `live.chat.${reason}`);

const newId = (from: string) => `${from}-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`;

interface ChatOptions {
  connection: JoinedRoom;
  sessionId: string;
  anchorImUserId: string;
  ownName: string;
  /** Called for each like to show, with the number of likes that it stands for. */
  onLike(count: number): void;
  onKicked(): void;
}

export type LiveChat = ReturnType<typeof openLiveChat>;

/** The chat and likes of a live. They aren't stored: people who join later don't see earlier lines. */
export function openLiveChat(options: ChatOptions) {
  const { connection, sessionId, anchorImUserId, ownName, onLike, onKicked } = options;
  const items = createStore<readonly LiveChatItem[]>([]);
  const isSending = createStore(false);
  const mayWrite = createRateLimit(MOST_AT_ONCE);
  const mayBeRead = createRateLimit(MOST_HEARD_AT_ONCE);
  let muteStatus: LiveMuteStatus = { muted: false, kicked: false };
  let gathered: LiveChatItem[] = [];
  let drawing: ReturnType<typeof setTimeout> | undefined;
  let likes = 0;
  let flushing: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;

  const flushChatItems = () => {
    drawing = undefined;
    const next = gathered;
    gathered = [];
    const blocked = TUIStore.getData(StoreName.FRIEND, 'blacklist');
    const isWanted = ({ from }: LiveChatItem) => !blocked.includes(from);
    items.set((shown) => [...shown, ...next].filter(isWanted).slice(-MOST_LINES));
  };
  const stopHidingBlocked = TUIStore.watch(StoreName.FRIEND, { blacklist: flushChatItems });
  function addChatItem(item: Omit<LiveChatItem, 'isAnchor' | 'at'>) {
    const isAnchor = anchorImUserId !== '' && item.from === anchorImUserId;
    gathered.push({ ...item, isAnchor, at: Date.now() });
    drawing ??= setTimeout(flushChatItems, GATHER_MS);
  }

  const isHere = () => connection.now.get().connectionState === 'here';
  const shortId = (id: string) =>
    (id.length > 8 ? `${id.slice(0, 6)}…` : id) || t('live.common.viewer');
  /** Names the lines of somebody who had no name when they came. */
  async function nameLines(from: string): Promise<void> {
    const nick = await findName(connection, from);
    if (!nick || isOver) return;
    const named = (item: LiveChatItem) =>
      item.from === from && item.nick === shortId(from) ? { ...item, nick } : item;
    gathered = gathered.map(named);
    items.set((shown) => shown.map(named));
  }
  const stopListening = connection.onData(({ bytes, from }) => {
    const message = decodeMessage(bytes);
    if (!message) return;
    if (message.t === 'like') {
      onLike(message.n);
      return;
    }
    // The sender is taken from the room: the name in the packet could be forged.
    const speaker = from ?? '';
    if (!mayBeRead(speaker)) return;
    const nick = nameOf(connection, speaker);
    addChatItem({
      // The packet's own id may be that of another line.
      id: newId(speaker),
      from: speaker,
      nick: nick ?? shortId(speaker),
      text: message.text.slice(0, MAX_CHAT_LENGTH),
    });
    if (!nick) void nameLines(speaker);
  });

  const applyMuteStatus = (next: LiveMuteStatus) => {
    muteStatus = next;
    if (next.kicked) onKicked();
  };
  const stopAsking = startPolling(
    () => getLiveMuteStatus(sessionId),
    applyMuteStatus,
    MUTE_STATUS_POLL_MS,
  );

  function requireCanChat() {
    if (muteStatus.kicked) throw chatError('kicked');
    if (muteStatus.muted) throw chatError('muted');
    if (isOver || !isHere()) throw chatError('notReady');
  }
  async function sendChatLine(text: string): Promise<void> {
    applyMuteStatus(await getLiveMuteStatus(sessionId));
    requireCanChat();
    if (!mayWrite(connection.now.get().me.id)) throw chatError('tooMuch');
    const from = connection.now.get().me.id;
    const id = newId(from);
    const packet = encodeMessage({ t: 'chat', id, text, from, nick: ownName });
    await connection.send(packet, { isReliable: true });
    addChatItem({ id: `local-${id}`, from, nick: ownName || t('live.linkmic.me'), text });
  }

  const flushLikes = () => {
    flushing = undefined;
    const n = likes;
    likes = 0;
    if (!isHere()) return;
    // More likes follow soon, so a lost packet isn't sent again.
    connection.send(encodeMessage({ t: 'like', n }), { isReliable: false }).catch(() => undefined);
  };

  return {
    items,
    isSending,
    /** Fails with a text for the user; the line shows once it is on its way. */
    async send(given: string): Promise<void> {
      const text = given.trim().slice(0, MAX_CHAT_LENGTH);
      if (!text) return;
      if (isSending.get()) throw chatError('busy');
      requireCanChat();
      isSending.set(true);
      try {
        await sendChatLine(text);
      } finally {
        isSending.set(false);
      }
    },
    /** Fails when the room takes no data from the user. */
    async sendLike(): Promise<void> {
      // Muted viewers can still send likes, unless the room takes no data from them at all.
      if (!connection.now.get().me.canSend) throw chatError('muted');
      onLike(1);
      likes += 1;
      flushing ??= setTimeout(flushLikes, LIKES_EVERY_MS);
    },
    end() {
      isOver = true;
      stopListening();
      stopHidingBlocked();
      stopAsking();
      clearTimeout(drawing);
      clearTimeout(flushing);
    },
  };
}
