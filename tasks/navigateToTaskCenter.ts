import { navigationRef } from '@/foundation/navigation/navigationRef';
import { whenTabsAreThere } from '@/foundation/navigation/whenTabsAreThere';

export async function navigateToTaskCenter(longestMs?: number): Promise<void> {
  const params = { screen: 'TaskCenter', initial: false } as const;
  await whenTabsAreThere(
    () => navigationRef.navigate('Main', { screen: 'ProfileTab', params }),
    longestMs,
  );
}
