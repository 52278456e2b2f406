import { waitForIMChat } from '@/foundation/chat/chatClient';
import { AppError } from '@/foundation/errors/appError';
import { forSameAccount } from '@/foundation/session/perAccount';
import { TYPES } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import type { LiveCardPayload, ReplayCardPayload } from './shareCards';

type ShareFailure = 'no-session' | 'no-receiver' | 'not-ready';

interface Share {
  toUserId: string;
  payload: LiveCardPayload | ReplayCardPayload;
  /** The text for apps that can't draw the card. */
  description: string;
  missingReceiverError: string;
  notReadyError: string;
}

/** Sends a card to a friend, once: a refusal or a time-out is the caller's to tell. */
async function sendImCustomCard(share: Share): Promise<void> {
  const { toUserId, payload, description, missingReceiverError, notReadyError } = share;
  const to = toUserId.trim();
  if (!to) {
    throw new AppError<ShareFailure>('no-receiver', 'share.noReceiver', missingReceiverError);
  }
  // Right after the start the chat may still be connecting; this waits for four seconds at most.
  const chat = await forSameAccount(() => waitForIMChat(2400));
  if (!chat) throw new AppError<ShareFailure>('not-ready', 'share.notReady', notReadyError);
  await TUIChatService.sendCustomMessage({
    to,
    conversationType: TYPES.CONV_C2C,
    payload: { data: JSON.stringify(payload), description, extension: '' },
  });
}

export async function sendLiveChatMessage({
  toUserId,
  payload,
}: {
  toUserId: string;
  payload: LiveCardPayload;
}): Promise<void> {
  if (!payload.sessionId.trim()) {
    throw new AppError<ShareFailure>('no-session', 'share.noLive', '缺少直播场次');
  }
  await sendImCustomCard({
    toUserId,
    payload,
    description: payload.title || '正在直播',
    missingReceiverError: '缺少直播分享接收方',
    notReadyError: 'IM 未就绪，无法发送直播消息',
  });
}

export const sendReplayChatMessage = ({
  toUserId,
  payload,
}: {
  toUserId: string;
  payload: ReplayCardPayload;
}): Promise<void> =>
  sendImCustomCard({
    toUserId,
    payload,
    description: payload.title || '直播回放',
    missingReceiverError: '缺少回放分享接收方',
    notReadyError: 'IM 未就绪，无法发送回放消息',
  });
