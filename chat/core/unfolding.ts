import { createStore } from '@/foundation/flow/store';

const newest = createStore<object | undefined>(undefined);

/** Somebody unfolds a message, to read on from where it was folded. */
export const publishUnfolding = (): void => newest.set({});
export const subscribeUnfolding = newest.subscribe;
