import { nativeMethod } from '@/platform/config/nativeMethods';
import type { NativeMethods } from '@/platform/config/nativeMethods.types';
import { nativeModule } from '@/platform/config/nativeModule';

/** The user's choice on the notification of an incoming call. */
export interface CallNotificationAction {
  action: 'open' | 'accept' | 'decline';
  callId: string;
  peerImUserId?: string;
  mediaType: 'audio' | 'video';
}

const REASONS = ['ok', 'notifications-disabled', 'channel-blocked', 'paused', 'error'] as const;

/** Whether and how the notification was shown. */
export interface IncomingCallNotice {
  posted: boolean;
  fullScreen: boolean;
  /** The phone may bring up the call by itself while the app is in the background. */
  canLaunch: boolean;
  reason: (typeof REASONS)[number];
}

export interface IncomingCall {
  callId: string;
  peerImUserId: string;
  mediaType: 'audio' | 'video';
  callerName?: string;
}

export const isCallNotificationSupported = (): boolean =>
  nativeMethod('showIncomingCallNotification') !== undefined;
export const isNativeIncomingRingSupported = (): boolean =>
  nativeMethod('startIncomingCallRing') !== undefined;

/** Calls a native method; a missing or failing one returns `otherwise`, so that it can't end a call. */
async function ask<N extends keyof NativeMethods, T>(
  method: N,
  args: Parameters<NativeMethods[N]>,
  otherwise: T,
  read: (answer: unknown) => T,
): Promise<T> {
  const run = nativeMethod(method) as ((...given: typeof args) => unknown) | undefined;
  if (!run) return otherwise;
  try {
    return read(await run(...args));
  } catch (error) {
    console.warn(`[LiveKitCall] ${method} failed`, error);
    return otherwise;
  }
}
const nothing = () => undefined;
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

export function readIncomingCallNotice(value: unknown): IncomingCallNotice {
  const record = isRecord(value) ? value : { posted: value === true };
  const posted = record.posted === true;
  return {
    posted,
    fullScreen: record.fullScreen === true,
    canLaunch: record.canLaunch === true,
    reason: REASONS.find((reason) => reason === record.reason) ?? (posted ? 'ok' : 'error'),
  };
}

export function parseCallNotificationAction(value: unknown): CallNotificationAction | undefined {
  if (!isRecord(value)) return undefined;
  const action = (['open', 'accept', 'decline'] as const).find(
    (known) => known === textOf(value.action),
  );
  const callId = textOf(value.callId);
  const peerImUserId = textOf(value.peerImUserId);
  if (!action || !callId) return undefined;
  const mediaType = value.mediaType === 'video' ? 'video' : 'audio';
  return { action, callId, mediaType, ...(peerImUserId && { peerImUserId }) };
}

export async function showIncomingCallNotification(
  call: IncomingCall,
): Promise<IncomingCallNotice> {
  const callId = call.callId.trim();
  const failed = readIncomingCallNotice(undefined);
  if (!callId) return failed;
  const { peerImUserId, mediaType, callerName = '' } = call;
  return ask(
    'showIncomingCallNotification',
    [callId, peerImUserId.trim(), mediaType, callerName.trim()],
    failed,
    readIncomingCallNotice,
  );
}

export const cancelIncomingCallNotification = (callId: string): Promise<void> =>
  ask('cancelIncomingCallNotification', [callId.trim() || null], undefined, nothing);
export const startIncomingCallRing = (callId: string): Promise<void> =>
  ask('startIncomingCallRing', [callId.trim()], undefined, nothing);
export const stopIncomingCallRing = (callId: string): Promise<void> =>
  ask('stopIncomingCallRing', [callId.trim() || null], undefined, nothing);

/** Takes the stored choice from the native side; there is one at most. */
export const consumePendingCallNotificationAction = () =>
  ask('consumeCallNotificationAction', [], undefined, parseCallNotificationAction);

/** Tells that a choice is stored now. Choices from before the app ran fire no event. */
export function onCallNotificationAction(listener: () => void): () => void {
  const subscription = nativeModule?.addListener('callNotificationAction', listener);
  return () => subscription?.remove();
}

export const isIncomingCallWindowFocused = (): Promise<boolean> =>
  ask('isWindowFocused', [], false, (answer) => answer === true);

/** Opens the system's settings for notifications, or for showing calls over other apps. */
export const openIncomingCallSettings = (
  kind: 'notification' | 'callPopup' = 'notification',
): Promise<boolean> => ask('openIncomingCallSettings', [kind], false, (answer) => answer === true);
