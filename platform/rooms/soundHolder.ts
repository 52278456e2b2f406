import { createStore } from '@/foundation/flow/store';

/** Whether a call or live has the phone's sound: nothing else may change where it comes out then. */
export const isSoundHeld = createStore(false);
