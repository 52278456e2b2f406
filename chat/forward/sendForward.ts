import { deleteFailedMessage } from '@/chat/sending/sendFailures';
import { waitForIMChat } from '@/foundation/chat/chatClient';
import { AppError } from '@/foundation/errors/appError';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { t } from '@/foundation/i18n/texts';
import type { IMChat } from '@/platform/im/client/chat.types';
import { TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage } from '@/platform/im/models/messages';
import { downloadMergerMessageList } from './mergerMessageList';
import { buildMergerAbstractList, getForwardText, getVoiceForwardText } from './summaries';

/** A little longer than the chat service itself tries to send something. */
const LONGEST_SEND_MS = 35_000;

export interface ForwardOrder {
  /** In the order in which they shall stand in the history. */
  messages: readonly ChatMessage[];
  /** Goes out before them; may be empty. */
  note: string;
}

/** A message may be recalled while the user still selects the receivers. */
const isRecalled = ({ ID }: ChatMessage) => TUIStore.getMessageModel(ID)?.isRevoked === true;

/** A forwarded history goes on with all that is in it, which its message does not carry everywhere. */
async function resolveForwardSourceMessage(message: ChatMessage): Promise<IMMessage> {
  const record = message.getMessage();
  if (record.type !== TYPES.MSG_MERGER || record.payload.messageList) return record;
  const within = await downloadMergerMessageList(record);
  // The service wants each to have an id.
  const messageList = within.map((one, at) => ({ ...one, ID: one.ID || `${record.ID}:${at}` }));
  return { ...record, payload: { ...record.payload, messageList } };
}

/** The selector stays open for another try, so a failed message must neither go out later nor wait in the chat. */
async function sendOnce(chat: IMChat, message: IMMessage): Promise<void> {
  try {
    await withTimeout(chat.sendMessage(message), LONGEST_SEND_MS);
  } catch (error) {
    await deleteFailedMessage(message);
    throw error;
  }
}

type ForwardTarget = Pick<IMMessage, 'to' | 'conversationType'>;

function createText(chat: IMChat, place: ForwardTarget, text: string): IMMessage {
  return chat.createTextMessage({ ...place, payload: { text } });
}

function createOne(chat: IMChat, place: ForwardTarget, source: IMMessage): IMMessage {
  const voice = getVoiceForwardText(source, t);
  if (voice) return createText(chat, place, voice);
  try {
    return chat.createForwardMessage({ ...place, payload: source });
  } catch (error) {
    console.warn('[Vorna][Forward] createForwardMessage failed, fallback to text', error);
    return createText(chat, place, getForwardText(source, t));
  }
}

/** Combines several messages into one forwarded history, where the service supports it. */
function createAll(chat: IMChat, place: ForwardTarget, sources: readonly IMMessage[]): IMMessage[] {
  if (sources.length > 1) {
    try {
      const messageList = sources.map((source) => {
        const voice = getVoiceForwardText(source, t);
        // Recordings aren't forwarded: a text takes the place of a voice message, with its sender and time.
        return voice ? { ...source, type: TYPES.MSG_TEXT, payload: { text: voice } } : source;
      });
      const payload = {
        messageList,
        title: t('forward.history'),
        abstractList: buildMergerAbstractList(sources, t),
        compatibleText: t('forward.compatible'),
      };
      return [chat.createMergerMessage({ ...place, payload })];
    } catch (error) {
      console.warn(
        '[Vorna][Forward] createMergerMessage failed, fallback to individual sends',
        error,
      );
    }
  }
  return sources.map((source) => createOne(chat, place, source));
}

const getConversationTarget = ({ conversationID, type }: ChatConversation): ForwardTarget => ({
  to: conversationID.slice(type.length),
  conversationType: type,
});

/**
 * Sends to one chat after the other, one message after the other. Ends at the first failure; `onReached` was called by
 * then for each chat that has everything.
 */
export async function sendForward(
  { messages, note }: ForwardOrder,
  targets: readonly ChatConversation[],
  onReached: () => void,
): Promise<void> {
  const chat = await waitForIMChat(2400);
  if (!chat) throw new AppError('notReady', 'failure.offline');
  const present = messages.filter((message) => !isRecalled(message));
  if (present.length === 0) throw new AppError('recalled', 'forward.recalled');
  const sources = await Promise.all(present.map(resolveForwardSourceMessage));
  for (const target of targets) {
    const place = getConversationTarget(target);
    const words = note.trim() ? [createText(chat, place, note.trim())] : [];
    for (const message of [...words, ...createAll(chat, place, sources)]) {
      await sendOnce(chat, message);
    }
    onReached();
  }
}
