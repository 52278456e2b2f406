import { useStore } from '@/foundation/flow/store';
import { createLayerPile, useIsOnTop } from './pile';

/** What lies over the whole screen, such as a call, a picture or a question. A sheet leaves the page in view. */
const covers = createLayerPile();

export const useCover = (isThere = true): void => void useIsOnTop(covers, isThere);

export const useIsCovered = (): boolean => useStore(covers, (all) => all.length > 0);
