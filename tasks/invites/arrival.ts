import { whenTabsAreThere } from '@/foundation/navigation/whenTabsAreThere';
import { whileThere } from '@/foundation/navigation/whileThere';

/**
 * Gives `whileThere` from the tabs on, to which a sign-up leads. What has to do with it may take longer than that, and
 * nobody is taken from what they do first.
 */
export const arrival = (): Promise<() => boolean> =>
  new Promise((resolve) => void whenTabsAreThere(() => resolve(whileThere())));
