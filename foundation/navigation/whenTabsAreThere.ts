import { waitUntil } from '@/foundation/flow/waitUntil';
import { navigationRef } from './navigationRef';

/** Start and sign-in end by showing the tabs alone: a page opened before that would be gone again. */
const areTabsThere = () =>
  (navigationRef.isReady() && navigationRef.getRootState()?.routes[0]?.name === 'Main') ||
  undefined;

/** Whether the first page of a tab is open, with no page above it. */
export function isFirstPageOpen(): boolean {
  const root = navigationRef.getRootState();
  const tabs = root?.index === 0 ? root.routes[0]?.state : undefined;
  const tab = tabs?.routes[tabs.index ?? 0];
  return tab !== undefined && !tab.state?.index;
}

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
