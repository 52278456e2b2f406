import { queryOptions, useQuery } from '@tanstack/react-query';
import type { ComponentType } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { Page } from '@/foundation/ui/page/Page';
import { restartApp } from '@/platform/device/restartApp';

const ahead: (() => Promise<void>)[] = [];

const tabsAhead: typeof ahead = [];

/** Loads the code of all pages, one after another, so that they open at once, and offline too. */
export async function preloadScreens(pages: 'tabs' | 'all'): Promise<void> {
  for (const load of pages === 'tabs' ? tabsAhead : ahead) await load();
}

/**
 * Loads a screen's code when it is first opened, if not before. Offline it says so and tries again. A browser tab that
 * is older than an update can't find its pages, and reloads the app. Components `outside` the pages bring their own
 * views for waiting and failure.
 */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  place: 'page' | 'tab' = 'page',
  outside?: { Waiting: ComponentType; Failed: ComponentType },
): ComponentType<Props> {
  const code = queryOptions({
    // Not a count: it would begin anew when a developer's change reloads this module, and pages would swap places.
    queryKey: ['screen', Math.random()],
    queryFn: load,
    staleTime: Infinity,
    gcTime: Infinity,
    retry: 1,
  });
  const fetch = () => queryClient.prefetchQuery(code);
  ahead.push(fetch);
  if (place === 'tab') tabsAhead.push(fetch);
  return function LazyScreen(props) {
    const t = useTexts();
    const { data: Screen, error, refetch } = useQuery(code);
    if (Screen) return <Screen {...props} />;
    if (outside) return error ? <outside.Failed /> : <outside.Waiting />;
    if (!error) return <LoadingState />;
    const retry = async () => {
      if ((await refetch()).error) await restartApp();
    };
    return (
      <Page title="" isRoot={place === 'tab'}>
        <EmptyState
          icon="cloud-offline-outline"
          title={t('loading.pageError')}
          action={{ label: t('loading.retry'), onPress: () => void retry() }}
        />
      </Page>
    );
  };
}
