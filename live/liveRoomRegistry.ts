import { StackActions } from '@react-navigation/native';
import { navigationRef } from '@/foundation/navigation/navigationRef';

/** Where a live can show: in the tab, or on a page of its own above the tabs. */
export type LiveSurface = 'tab' | 'root';

interface LiveRoomClaim {
  sessionId: string;
  surface: LiveSurface;
  /** The user is on air in this live. */
  isOwn: boolean;
}

/** The lives that screens show, by screen, the oldest first. */
const claims = new Map<string, LiveRoomClaim>();

/** Registers that the screen `owner` shows a live; without an id, that it shows none any more. */
export function claimLiveRoom(
  owner: string,
  sessionId: string | undefined,
  surface: LiveSurface,
  isOwn = false,
): void {
  const wanted = sessionId?.trim() ?? '';
  if (wanted) claims.set(owner, { sessionId: wanted, surface, isOwn });
  else claims.delete(owner);
}

/** Whether another screen already shows this live. */
export function liveRoomOwnedByOther(owner: string, sessionId: string): boolean {
  const wanted = sessionId.trim();
  return [...claims].some(([other, claim]) => other !== owner && claim.sessionId === wanted);
}

export function liveRoomSurface(sessionId: string): LiveSurface | undefined {
  const wanted = sessionId.trim();
  return [...claims.values()].find((claim) => claim.sessionId === wanted)?.surface;
}

const running = new Set<() => void>();

/** Registers a function that ends a live screen's camera and sound. Returns a function that unregisters it. */
export function registerRunningLive(end: () => void): () => void {
  running.add(end);
  return () => void running.delete(end);
}

export const endRunningLives = (): void => running.forEach((end) => end());

/** Opens a shared live: the screen that shows it already, else a new one. */
export function openLiveFromShare(sessionId: string): void {
  const liveId = sessionId.trim();
  if (!liveId) return;
  const surface = liveRoomSurface(liveId);
  if (surface === 'tab') {
    // Keeps the tab bar hidden for the live.
    const params = { liveSessionActive: true, isWhole: true };
    navigationRef.navigate('Main', { screen: 'LiveTab', params }, { pop: true });
  } else if (surface === 'root') {
    navigationRef.navigate('LiveKitLive', undefined, { pop: true, merge: true });
  } else {
    const params = { mode: 'viewer', liveId } as const;
    // An open live page changes to the new live; if the user is on air there, a second page opens above it.
    const isOnAir = [...claims.values()].some((claim) => claim.isOwn && claim.surface === 'root');
    if (isOnAir) navigationRef.dispatch(StackActions.push('LiveKitLive', params));
    else navigationRef.navigate('LiveKitLive', params);
  }
}
