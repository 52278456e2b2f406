import { useEffect, useId } from 'react';
import { createStore, useStore, type Store } from '@/foundation/flow/store';

/** Things of one kind that can lie over each other, the newest last. */
export type Pile = Store<readonly string[]>;

export const createLayerPile = (): Pile => createStore<readonly string[]>([]);

/** Puts the component on the pile while it `isThere`, and says whether it is the newest one. */
export function useIsOnTop(pile: Pile, isThere = true): boolean {
  const own = useId();
  useEffect(() => {
    if (!isThere) return;
    pile.set((others) => [...others, own]);
    return () => pile.set((all) => all.filter((id) => id !== own));
  }, [pile, own, isThere]);
  return useStore(pile, (all) => all.at(-1) === own);
}
