import {
  acceptLiveKitCallFromOverlay,
  callOverlay,
  endRunningCall,
  expandLiveKitCallOverlay,
  hangupLiveKitCall,
  isLiveKitCallOverlayActive,
  isShowingCall,
  openLiveKitCallOverlay,
} from '@/calls/callOverlay';
import { getLiveKitCall, rejectLiveKitCall } from '@/foundation/api/calls';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { onForeground } from '@/platform/device/appState';
import {
  consumePendingCallNotificationAction,
  isCallNotificationSupported,
  onCallNotificationAction,
  type CallNotificationAction,
} from '@/platform/notifications/callNotifications';
import { dismissIncomingCallAlert } from './reminder';

/** The native side may need a moment until it knows what was tapped. */
const LOOKS_AFTER_MS = [0, 250, 800];
const ENDS_WITHIN_MS = 3000;

/** Also while the call's own screen is not there yet. */
export async function declineCall(callId: string): Promise<void> {
  await dismissIncomingCallAlert(callId);
  if (isShowingCall(callId) && hangupLiveKitCall()) return;
  await rejectLiveKitCall(callId).catch((error: unknown) =>
    console.warn('[LiveKitCall] server not told', error),
  );
}

/** A notification may be older than its call: only one that still rings ends the call that runs. */
async function leaveOtherCallFor(callId: string): Promise<boolean> {
  if (!isLiveKitCallOverlayActive()) return true;
  const { status } = await getLiveKitCall(callId);
  if (status !== 'ringing') return false;
  await endRunningCall();
  const isFree = () => (isLiveKitCallOverlayActive() ? undefined : true);
  return (await waitUntil(isFree, callOverlay.subscribe, ENDS_WITHIN_MS)) === true;
}

/** Does what the user chose on the notification, to that call and to no other. */
export async function applyCallNotificationAction(chosen: CallNotificationAction): Promise<void> {
  const { action, callId, peerImUserId, mediaType } = chosen;
  if (action === 'decline') return declineCall(callId);
  const autoAccept = action === 'accept';
  if (isShowingCall(callId)) {
    expandLiveKitCallOverlay();
    if (autoAccept) acceptLiveKitCallFromOverlay();
    return;
  }
  if (!peerImUserId) return;
  if (!autoAccept && isLiveKitCallOverlayActive()) return;
  if (!(await leaveOtherCallFor(callId))) return;
  openLiveKitCallOverlay({ mode: 'incoming', callId, peerImUserId, mediaType, autoAccept });
}

/** Carries out what the user chooses on notifications, each choice once. */
export function handleCallNotificationActions(): (() => void) | undefined {
  if (!isCallNotificationSupported()) return undefined;
  const handled = new Set<string>();
  let timers: ReturnType<typeof setTimeout>[] = [];
  let isActive = true;
  const consumeChosenAction = async () => {
    const chosen = await consumePendingCallNotificationAction();
    const key = chosen && `${chosen.action}:${chosen.callId}`;
    if (!isActive || !key || handled.has(key)) return;
    handled.add(key);
    await applyCallNotificationAction(chosen).catch((error: unknown) =>
      console.warn('[LiveKitCall] notification action', error),
    );
  };
  const stop = () => timers.forEach(clearTimeout);
  const begin = () => {
    stop();
    timers = LOOKS_AFTER_MS.map((wait) => setTimeout(() => void consumeChosenAction(), wait));
  };
  begin();
  // Whoever declines stays where they are: the app learns of it in the background, without timers.
  const ends = [onForeground(begin), onCallNotificationAction(() => void consumeChosenAction())];
  return () => {
    isActive = false;
    stop();
    ends.forEach((end) => end());
  };
}
