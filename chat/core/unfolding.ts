import { createStore } from '@/foundation/flow/store';

const newest = createStore<object | undefined>(undefined);

/** The user unfolds a long message: the list stays where it was folded, to read on. */
export const publishUnfolding = (): void => newest.set({});
export const subscribeUnfolding = newest.subscribe;
