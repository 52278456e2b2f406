import { delay } from '@/foundation/flow/withTimeout';
import { isPageBuilt } from '@/foundation/navigation/builtPages';
import { navigationRef } from '@/foundation/navigation/navigationRef';

const LOOK_AGAIN_MS = 250;

/** Start and sign-in end by showing the tabs alone: a page opened before that would be gone again. */
const areTabsThere = () =>
  navigationRef.isReady() && navigationRef.getRootState()?.routes[0]?.name === 'Main';

/** Runs `navigate` as soon as there are tabs to open a page above; never when that takes too long. */
export async function whenTabsAreThere(navigate: () => void, longestMs = Infinity): Promise<void> {
  const started = Date.now();
  while (!areTabsThere()) {
    if (Date.now() - started > longestMs) return;
    await delay(LOOK_AGAIN_MS);
  }
  navigate();
}

export async function navigateToTaskCenter(longestMs?: number): Promise<void> {
  // Nobody is sent to a page that only says that there is none.
  if (!isPageBuilt('TaskCenter')) return;
  const params = { screen: 'TaskCenter', initial: false } as const;
  await whenTabsAreThere(
    () => navigationRef.navigate('Main', { screen: 'ProfileTab', params }),
    longestMs,
  );
}
