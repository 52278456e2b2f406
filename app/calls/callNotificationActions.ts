/*
 * Routes a notification choice by whether its call is on screen, another one is, or none. The
 * overlay handles a call it shows; otherwise the server is told directly or the overlay is opened.
 */
import {
  acceptLiveKitCallFromOverlay,
  callOverlay,
  expandLiveKitCallOverlay,
  hangupLiveKitCall,
  isShowingCall,
  openLiveKitCallOverlay,
} from '@/calls/callOverlay';
import { acceptLiveKitCall, rejectLiveKitCall } from '@/foundation/api/calls';
import {
  dismissIncomingCallAlert,
  type CallNotificationAction,
} from '@/platform/notifications/callNotifications';

const untold = (error: unknown) => console.warn('[Call] server not told', error);

/** Does what the user chose on the notification, to that call and to no other. */
export async function applyCallNotificationAction(chosen: CallNotificationAction): Promise<void> {
  const { action, callId, peerImUserId, mediaType } = chosen;
  // Read before the first `await`, so the choice rests on what was shown when the action came in.
  const isShown = isShowingCall(callId);
  if (action === 'decline') {
    await dismissIncomingCallAlert(callId);
    // If the hang-up reports false, the decline still reaches the server through the reject call.
    if (!(isShown && hangupLiveKitCall())) {
      await rejectLiveKitCall(callId).catch(untold);
    }
    return;
  }
  const isAccepted = action === 'accept';
  if (isShown) {
    expandLiveKitCallOverlay();
    if (isAccepted) acceptLiveKitCallFromOverlay();
  } else if (callOverlay.get().target) {
    // Another call has the screen and keeps it.
    if (isAccepted) await acceptLiveKitCall(callId).catch(untold);
  } else if (peerImUserId) {
    const target = { mode: 'incoming', callId, peerImUserId, mediaType } as const;
    openLiveKitCallOverlay(isAccepted ? { ...target, autoAccept: true } : target);
  }
}
