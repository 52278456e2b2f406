import { whenTabsAreThere } from '@/foundation/navigation/whenTabsAreThere';
import { whileThere } from '@/foundation/navigation/whileThere';

/**
 * Resolves once the tabs are open, to which a sign-up leads, with a `whileThere` that starts there. Prompts after a
 * sign-up may come late, and must not interrupt what the user is doing.
 */
export const arrival = (): Promise<() => boolean> =>
  new Promise((resolve) => void whenTabsAreThere(() => resolve(whileThere())));
