import { createAccountStore } from '@/foundation/session/perAccount';

/** A call that the screen shows, or is about to show. */
export interface LiveKitCallTarget {
  mode: 'incoming' | 'outgoing';
  /** The server gives it when the call starts. */
  callId?: string;
  peerImUserId: string;
  /** The name under which the page that starts the call knows them. */
  peerName?: string;
  mediaType: 'audio' | 'video';
  /** The user has accepted already, on the notification. */
  autoAccept?: boolean;
  /** Placed through the call kit; it rings on the other side like any other. */
  isThroughKit?: boolean;
}

export interface LiveKitCallOverlaySnapshot {
  target: LiveKitCallTarget | null;
  minimized: boolean;
  /** A new number for every call. */
  sessionKey: number;
  /** When the two first heard each other. */
  connectedAt: number | null;
}

export const callOverlay = createAccountStore<LiveKitCallOverlaySnapshot>({
  target: null,
  minimized: false,
  sessionKey: 0,
  connectedAt: null,
});

/** Of the bar that leads back to a minimised call. */
export const LIVEKIT_CALL_BANNER_HEIGHT = 48;

/** The functions of the running call for other modules; the call screen registers them. */
interface RunningCall {
  callId(): string;
  hangup(): Promise<void>;
  /** Missing for outgoing calls. */
  accept?(): void;
}
let running: RunningCall | null = null;

export function registerRunningCall(next: RunningCall): () => void {
  running = next;
  return () => {
    if (running === next) running = null;
  };
}

export const isLiveKitCallOverlayActive = (): boolean => callOverlay.get().target !== null;

export const isShowingCall = (callId: string): boolean =>
  (running?.callId() || callOverlay.get().target?.callId) === callId;

const minimise = (minimized: boolean) =>
  callOverlay.set((overlay) =>
    overlay.target && overlay.minimized !== minimized ? { ...overlay, minimized } : overlay,
  );
export const expandLiveKitCallOverlay = (): void => minimise(false);
export const minimizeLiveKitCallOverlay = (): void => minimise(true);

/** Opens the call screen; a call that is already shown only comes to the front. */
export function openLiveKitCallOverlay(target: LiveKitCallTarget): void {
  if (isLiveKitCallOverlayActive()) return expandLiveKitCallOverlay();
  running = null;
  callOverlay.set(({ sessionKey }) => ({
    target,
    minimized: false,
    sessionKey: sessionKey + 1,
    connectedAt: null,
  }));
}

export function closeLiveKitCallOverlay(): void {
  running = null;
  callOverlay.set(({ sessionKey }) => ({
    target: null,
    minimized: false,
    sessionKey,
    connectedAt: null,
  }));
}

export const markLiveKitCallConnected = (): void =>
  callOverlay.set((overlay) =>
    overlay.target && overlay.connectedAt === null
      ? { ...overlay, connectedAt: Date.now() }
      : overlay,
  );

/** False when no call could hang up; the overlay closes all the same. */
export function hangupLiveKitCall(): boolean {
  if (running) {
    void running.hangup();
    return true;
  }
  closeLiveKitCallOverlay();
  return false;
}

/** Hangs up the running call, and waits until the server has been told. */
export const endRunningCall = async (): Promise<void> => running?.hangup();

export function acceptLiveKitCallFromOverlay(): boolean {
  running?.accept?.();
  return running?.accept !== undefined;
}
