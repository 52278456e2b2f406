import { isInForeground } from '@/platform/device/appState';
import { deviceFiles } from '@/platform/files/deviceFiles';
import type { IMChat, IMChatEvents } from '@/platform/im/client/chat.types';
import type { IMMessage } from '@/platform/im/models/messages';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { businessIdOf, cardRecordOf } from '@/platform/im/customPayload';
import { TUIStore } from '@/platform/im/engine';
import { isForMentions } from '@/platform/im/engine/conversationModel';
import { createAudioPlayer, type AudioPlayer } from '@/platform/media/audioPlayer';
import { isConversationMuted } from '@/chat/list/conversationMute';
import {
  loadMessageNotificationModeFromStorage,
  messageNotificationMode,
} from './notificationMode';
import { createToneWave } from './toneWave';

/** However many messages come, the tone sounds once in this time. */
const PAUSE_MS = 1200;
const TONE_FILE = `${deviceFiles.cacheFolder}vorna_msg_tone_v2.wav`;

let player: AudioPlayer | undefined;
let tone: Promise<string> | undefined;
let lastPlayedAt = 0;

async function ensureTonePath(): Promise<string> {
  if (!(await deviceFiles.find(TONE_FILE))) await deviceFiles.write(TONE_FILE, createToneWave());
  return deviceFiles.addressOf(TONE_FILE);
}

async function playTone(): Promise<void> {
  const now = Date.now();
  if (now - lastPlayedAt < PAUSE_MS) return;
  lastPlayedAt = now;
  try {
    tone ??= ensureTonePath();
    player ??= createAudioPlayer({ isNotice: true });
    await player.play(await tone);
  } catch (error) {
    tone = undefined;
    console.warn('[MessageTone] failed to play foreground tone', error);
  }
}

/** Calls have their own ring tone, and both sides know how they ended. */
function isOfCall(message: IMMessage): boolean {
  if (message.type !== TYPES.MSG_CUSTOM) return false;
  return ['vorna_livekit_call', 'av_call'].includes(businessIdOf(cardRecordOf(message)));
}

function isMentioned(userID: string, { atUserList = [] }: IMMessage): boolean {
  return atUserList.includes(userID) || atUserList.includes(TYPES.MSG_AT_ALL);
}

interface ForegroundMessageTone {
  chat: IMChat | undefined;
  currentUserID: string;
  getCurrentConversationID(): string | undefined;
}

/** Plays the tone for new messages outside the open chat. Returns a function that stops it. */
export function installForegroundMessageTone(tone: ForegroundMessageTone): () => void {
  const { chat, currentUserID, getCurrentConversationID } = tone;
  if (!chat) return () => {};
  const onMessages = async ({ data }: IMChatEvents[typeof EVENT.MESSAGE_RECEIVED]) => {
    if (!isInForeground()) return;
    const mode = messageNotificationMode.get() ?? (await loadMessageNotificationModeFromStorage());
    if (mode !== 'receive_and_notify') return;
    const open = getCurrentConversationID();
    const conversations = TUIStore.getData(StoreName.CONV, 'conversationList');
    const isForMentionsOnly = (id: string) =>
      conversations.some(
        (one) => one.conversationID === id && isForMentions(one.messageRemindType),
      );
    const isWorthATone = data.some(
      (message) =>
        message.from !== currentUserID &&
        message.conversationID !== open &&
        !isConversationMuted(message.conversationID, conversations) &&
        (!isForMentionsOnly(message.conversationID) || isMentioned(currentUserID, message)) &&
        !isOfCall(message),
    );
    if (isWorthATone) await playTone();
  };
  const hear = (event: IMChatEvents[typeof EVENT.MESSAGE_RECEIVED]) => void onMessages(event);
  chat.on(EVENT.MESSAGE_RECEIVED, hear);
  return () => chat.off(EVENT.MESSAGE_RECEIVED, hear);
}
