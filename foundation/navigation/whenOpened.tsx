import { lazy, Suspense, type ComponentType } from 'react';
import { LoadingState } from '@/foundation/ui/EmptyState';

/** Loads a screen's code when it is opened for the first time. */
export function whenOpened<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  const Screen = lazy(async () => ({ default: await load() }));
  return function LazyScreen(props) {
    return (
      <Suspense fallback={<LoadingState />}>
        <Screen {...props} />
      </Suspense>
    );
  };
}
