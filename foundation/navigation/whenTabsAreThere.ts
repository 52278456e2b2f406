import { waitUntil } from '@/foundation/flow/waitUntil';
import { navigationRef } from './navigationRef';

/** Start and sign-in end by showing the tabs alone: a page opened before that would be gone again. */
const areTabsThere = () =>
  (navigationRef.isReady() && navigationRef.getRootState()?.routes[0]?.name === 'Main') ||
  undefined;

/** Calls back whenever another page is on top. */
export function onNavigation(listener: () => void): () => void {
  const ends = [
    navigationRef.addListener('ready', listener),
    navigationRef.addListener('state', listener),
  ];
  return () => ends.forEach((end) => end());
}

/** Runs `navigate` as soon as there are tabs to open a page above; never when that takes too long. */
export async function whenTabsAreThere(navigate: () => void, longestMs?: number): Promise<void> {
  if (await waitUntil(areTabsThere, onNavigation, longestMs)) navigate();
}
