import { createStore } from '@/foundation/flow/store';

/** A call that the screen shows, or is about to show. */
export interface LiveKitCallTarget {
  mode: 'incoming' | 'outgoing';
  callId: string;
  peerImUserId: string;
  mediaType: 'audio' | 'video';
  /** The user has accepted already, on the notification. */
  autoAccept?: boolean;
}

interface CallOverlay {
  target: LiveKitCallTarget | null;
  minimized: boolean;
}

export const callOverlay = createStore<CallOverlay>({ target: null, minimized: false });

/** What the call's own screen does; it registers while it is there. */
interface CallScreen {
  hangup(): void;
  accept(): void;
}
let screen: CallScreen | null = null;

export function registerCallScreen(next: CallScreen): () => void {
  screen = next;
  return () => {
    if (screen === next) screen = null;
  };
}

export const isShowingCall = (callId: string): boolean =>
  callOverlay.get().target?.callId === callId;

export function expandLiveKitCallOverlay(): void {
  callOverlay.set((overlay) => (overlay.target ? { ...overlay, minimized: false } : overlay));
}

/** A call that is shown already stays: it only comes to the front. */
export function openLiveKitCallOverlay(target: LiveKitCallTarget): void {
  if (callOverlay.get().target) expandLiveKitCallOverlay();
  else callOverlay.set({ target, minimized: false });
}

/** False when no screen could hang up; the overlay closes all the same. */
export function hangupLiveKitCall(): boolean {
  if (screen) {
    screen.hangup();
    return true;
  }
  callOverlay.set({ target: null, minimized: false });
  return false;
}

export function acceptLiveKitCallFromOverlay(): boolean {
  screen?.accept();
  return screen !== null;
}
