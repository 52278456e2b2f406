import { useCallback, useSyncExternalStore } from 'react';
import type {
  EngineStoreName,
  EngineStores,
  StoreWatchers,
} from '@/platform/im/engine/engine.types';
import { TUIStore } from '@/platform/im/engine';

/** Reads a value of the chat engine in a component and draws it again when it changes. */
export function useEngineData<S extends EngineStoreName, K extends keyof EngineStores[S]>(
  store: S,
  key: K,
): EngineStores[S][K] {
  const subscribe = useCallback(
    (onChange: () => void) =>
      TUIStore.watch(store, { [key]: onChange } as unknown as StoreWatchers<S>),
    [store, key],
  );
  const read = () => TUIStore.getData(store, key);
  return useSyncExternalStore(subscribe, read, read);
}
