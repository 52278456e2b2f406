import { isPageBuilt } from '@/foundation/navigation/builtPages';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { whenTabsAreThere } from '@/foundation/navigation/whenTabsAreThere';

export async function navigateToTaskCenter(longestMs?: number): Promise<void> {
  // Nobody is sent to a page that only says that there is none.
  if (!isPageBuilt('TaskCenter')) return;
  const params = { screen: 'TaskCenter', initial: false } as const;
  await whenTabsAreThere(
    () => navigationRef.navigate('Main', { screen: 'ProfileTab', params }),
    longestMs,
  );
}
