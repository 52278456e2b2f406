import { nativeMethod } from '@/platform/config/nativeMethods';

/** What the user did with the notification of an incoming call. */
export interface CallNotificationAction {
  action: 'open' | 'accept' | 'decline';
  callId: string;
  peerImUserId?: string;
  mediaType: 'audio' | 'video';
}

export const isCallNotificationSupported = (): boolean =>
  nativeMethod('showIncomingCallNotification') !== undefined;

function readAction(sent: unknown): CallNotificationAction | undefined {
  const record = typeof sent === 'string' ? (JSON.parse(sent) as unknown) : sent;
  const { action, callId, peerImUserId, mediaType } = (record ?? {}) as Record<string, unknown>;
  if (action !== 'open' && action !== 'accept' && action !== 'decline') return undefined;
  if (typeof callId !== 'string' || !callId) return undefined;
  return {
    action,
    callId,
    ...(typeof peerImUserId === 'string' && peerImUserId && { peerImUserId }),
    mediaType: mediaType === 'video' ? 'video' : 'audio',
  };
}

/** Takes the action that waits on the native side; there is one at most. */
export async function consumePendingCallNotificationAction(): Promise<
  CallNotificationAction | undefined
> {
  try {
    return readAction(await nativeMethod('consumeCallNotificationAction')?.());
  } catch (error) {
    console.warn('[CallNotification] action not read', error);
    return undefined;
  }
}

/** Takes the notification away and stops its ring. */
export async function dismissIncomingCallAlert(callId: string): Promise<void> {
  try {
    await nativeMethod('cancelIncomingCallNotification')?.(callId);
  } catch (error) {
    console.warn('[CallNotification] not dismissed', error);
  }
}
