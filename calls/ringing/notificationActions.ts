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

/** The native side may need a moment to store the tapped choice. */
const LOOKS_AFTER_MS = [0, 250, 800];
const ENDS_WITHIN_MS = 3000;

/** Also before the call's own screen is open. */
export async function declineCall(callId: string): Promise<void> {
  await dismissIncomingCallAlert(callId);
  if (isShowingCall(callId) && hangupLiveKitCall()) return;
  await rejectLiveKitCall(callId).catch((error: unknown) =>
    console.warn('[LiveKitCall] server not told', error),
  );
}

/** A notification may be older than its call: the running call ends only for one that still rings. */
async function leaveOtherCallFor(callId: string): Promise<boolean> {
  if (!isLiveKitCallOverlayActive()) return true;
  const { status } = await getLiveKitCall(callId);
  if (status !== 'ringing') return false;
  await endRunningCall();
  const isFree = () => (isLiveKitCallOverlayActive() ? undefined : true);
  return (await waitUntil(isFree, callOverlay.subscribe, ENDS_WITHIN_MS)) === true;
}

/** Carries out the user's choice on a notification, for that call alone. */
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

/** Carries out the user's choices on notifications, each of them once. */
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
  // Declining doesn't open the app: it is told in the background, where timers don't run.
  const ends = [onForeground(begin), onCallNotificationAction(() => void consumeChosenAction())];
  return () => {
    isActive = false;
    stop();
    ends.forEach((end) => end());
  };
}
