import { delay } from '@/foundation/flow/withTimeout';
import { isPageBuilt } from '@/foundation/navigation/builtPages';
import { navigationRef } from '@/foundation/navigation/navigationRef';

const LOOK_AGAIN_MS = 250;

/** Runs `navigate` as soon as there are screens to move between; false when that takes too long. */
export async function whenNavigationReady(
  navigate: () => void,
  longestMs = Infinity,
): Promise<boolean> {
  const started = Date.now();
  while (!navigationRef.isReady()) {
    if (Date.now() - started > longestMs) return false;
    await delay(LOOK_AGAIN_MS);
  }
  navigate();
  return true;
}

export async function navigateToTaskCenter(longestMs?: number): Promise<void> {
  // Nobody is sent to a page that only says that there is none.
  if (!isPageBuilt('TaskCenter')) return;
  const params = { screen: 'TaskCenter', initial: false } as const;
  await whenNavigationReady(
    () => navigationRef.navigate('Main', { screen: 'ProfileTab', params }),
    longestMs,
  );
}
