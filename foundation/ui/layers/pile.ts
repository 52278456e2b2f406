import { useEffect, useId } from 'react';
import { createStore, useStore, type Store } from '@/foundation/flow/store';

/** The open layers of one kind, such as all sheets, by id; the newest is last. */
export type Pile = Store<readonly string[]>;

export const createLayerPile = (): Pile => createStore<readonly string[]>([]);

/** Adds the component to the pile while it `isThere`. Returns whether it is the newest one. */
export function useIsOnTop(pile: Pile, isThere = true): boolean {
  const own = useId();
  useEffect(() => {
    if (!isThere) return;
    pile.set((others) => [...others, own]);
    return () => pile.set((all) => all.filter((id) => id !== own));
  }, [pile, own, isThere]);
  return useStore(pile, (all) => all.at(-1) === own);
}
