import { createStore } from '@/foundation/flow/store';

/** True until the click is through that a mouse gives when it lets go after a swipe. */
export const isRowSwiped = createStore(false);
