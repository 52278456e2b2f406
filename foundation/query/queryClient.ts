import {
  focusManager,
  QueryClient,
  type FetchQueryOptions,
  type QueryKey,
} from '@tanstack/react-query';
import { AppError } from '@/foundation/errors/appError';
import { onAccountChange } from '@/foundation/session/perAccount';
import { onForegroundChange } from '@/platform/device/appState';
import { isOffline, onNetworkChange } from '@/platform/device/network';

const FRESH_MS = 30_000;
const MOST_RETRIES = 2;

/** A query that waits for another one fails with the same error: it does not begin the tries anew. */
const givenUp = new WeakSet<Error>();

/** Only what never got through is worth asking again at once; errors of our own say more, or come after a long wait. */
function isWorthRetrying(failures: number, error: Error): boolean {
  if (error instanceof AppError || givenUp.has(error)) return false;
  // Without a network, its return brings the next try.
  if (failures < MOST_RETRIES && !isOffline()) return true;
  givenUp.add(error);
  return false;
}

/**
 * The cache of all server data: one key and one reader for each kind, declared beside
 * its call in `foundation/api/`. A change names the keys that it makes stale.
 */
export const queryClient = new QueryClient({
  defaultOptions: {
    // The services may run on this machine, so requests are sent even if the browser reports no network.
    queries: { staleTime: FRESH_MS, retry: isWorthRetrying, networkMode: 'always' },
    mutations: { networkMode: 'always' },
  },
});

/** Reads a query again, however fresh its data is. */
export const fetchFresh = <T, Key extends QueryKey>(
  query: FetchQueryOptions<T, Error, T, Key>,
): Promise<T> => queryClient.fetchQuery({ ...query, staleTime: 0 });

/**
 * For data that the user has just changed: an answer that is still on its way may be older, and would undo the change on
 * screen. It is asked for again.
 */
export function restartReads(queryKey: QueryKey): void {
  const running = queryClient.getQueryCache().findAll({ queryKey, fetchStatus: 'fetching' });
  for (const query of running) {
    // The next page stays the next page.
    const meta = query.state.fetchMeta ?? undefined;
    void query.cancel({ silent: true });
    query.fetch(undefined, { meta }).catch(() => undefined);
  }
}

// Stale data is read again when the app comes to the foreground.
focusManager.setEventListener(onForegroundChange);

// Data on screen whose request has failed is read again once there is a network.
onNetworkChange(() => {
  const hasFailed = ({ state }: { state: { status: string } }) => state.status === 'error';
  void queryClient.refetchQueries({ type: 'active', predicate: hasFailed });
});

// The next account must not see cached data of the last one.
onAccountChange(() => queryClient.clear());
