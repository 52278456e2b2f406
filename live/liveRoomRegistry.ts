import { StackActions } from '@react-navigation/native';
import { navigationRef } from '@/foundation/navigation/navigationRef';

/** Where a live can show: in the tab, or on a page of its own above the tabs. */
export type LiveSurface = 'tab' | 'root';

interface LiveRoomClaim {
  sessionId: string;
  surface: LiveSurface;
  /** Others watch what this screen sends. */
  isOwn: boolean;
}

/** Which screen shows which live, in the order in which they came. */
const claims = new Map<string, LiveRoomClaim>();

/** Says that the screen `owner` shows a live, or with no id that it shows none any more. */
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

/** Nobody is in the same live twice. */
export function liveRoomOwnedByOther(owner: string, sessionId: string): boolean {
  const wanted = sessionId.trim();
  return [...claims].some(([other, claim]) => other !== owner && claim.sessionId === wanted);
}

export function liveRoomSurface(sessionId: string): LiveSurface | undefined {
  const wanted = sessionId.trim();
  return [...claims.values()].find((claim) => claim.sessionId === wanted)?.surface;
}

const running = new Set<() => void>();

/** For what films or plays on a screen of lives. Gives what forgets it again. */
export function registerRunningLive(end: () => void): () => void {
  running.add(end);
  return () => void running.delete(end);
}

export const endRunningLives = (): void => running.forEach((end) => end());

/** From a card or a post: to the screen that shows this live already, else to a new one. */
export function openLiveFromShare(sessionId: string): void {
  const liveId = sessionId.trim();
  if (!liveId) return;
  const surface = liveRoomSurface(liveId);
  if (surface === 'tab') {
    // The tabs still make room for it.
    const params = { liveSessionActive: true, isWhole: true };
    navigationRef.navigate('Main', { screen: 'LiveTab', params }, { pop: true });
  } else if (surface === 'root') {
    navigationRef.navigate('LiveKitLive', undefined, { pop: true, merge: true });
  } else {
    const params = { mode: 'viewer', liveId } as const;
    // A page that is open takes the new live in place of its own; who is on air there stays on air below.
    const isOnAir = [...claims.values()].some((claim) => claim.isOwn && claim.surface === 'root');
    if (isOnAir) navigationRef.dispatch(StackActions.push('LiveKitLive', params));
    else navigationRef.navigate('LiveKitLive', params);
  }
}
