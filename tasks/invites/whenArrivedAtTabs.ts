import { whenTabsAreThere } from '@/foundation/navigation/whenTabsAreThere';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';

/**
 * Resolves once the tabs are open, to which a sign-up leads, with a `whileOnPage` that starts there. Prompts after a
 * sign-up may come late, and must not interrupt what the user is doing.
 */
export const whenArrivedAtTabs = (): Promise<() => boolean> =>
  new Promise((resolve) => void whenTabsAreThere(() => resolve(whileOnPage())));
