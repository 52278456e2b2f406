import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { id, listOf, transformed, maybeNumber, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { queryClient } from '@/foundation/query/queryClient';
import { liveKey } from './liveCalls';

export interface LiveFeedItem {
  liveId: string;
  sessionId: string;
  title: string;
  hostImUserId: string;
  /** Empty where the service doesn't tell. */
  hostName: string;
  /** In ms; now where the service doesn't tell. */
  createdAt: number;
  /** Null where the service doesn't tell. */
  viewerCountApprox: number | null;
  coverUrl: string;
}

const feedItem = transformed(
  z.object({
    sessionId: id,
    title: text,
    anchorImUserId: text,
    hostName: text,
    startedAt: text,
    viewerCountApprox: maybeNumber,
    coverUrl: text,
  }),
  ({ anchorImUserId, startedAt, ...item }): LiveFeedItem => ({
    ...item,
    createdAt: Date.parse(startedAt) || Date.now(),
    liveId: item.sessionId,
    hostImUserId: anchorImUserId,
  }),
);

const MOST_LIVES = 30;

/** The lives that run now. */
export const liveFeedQuery = queryOptions({
  queryKey: [...liveKey, 'feed'],
  // Lives come and go, so the list is read anew each time.
  staleTime: 0,
  queryFn: async ({ signal }) => {
    const read = z.object({ items: listOf(feedItem) });
    const query = { limit: MOST_LIVES };
    return (
      await api.get('/api/live/feed', { read, query, signal, failed: 'live.replay.loadFailed' })
    ).items;
  },
});

const STATE_KNOWN_MS = 30_000;

/**
 * Whether a shared live is over. False when there are more lives than the list holds, as it may be one of the
 * others.
 */
export const liveOverQuery = (sessionId: string) =>
  queryOptions({
    queryKey: [...liveKey, 'over', sessionId],
    async queryFn() {
      // A list from before knows nothing of a live that has just begun; many cards of one chat read it together.
      const lives = await queryClient.fetchQuery(liveFeedQuery);
      return lives.length < MOST_LIVES && !lives.some((live) => live.sessionId === sessionId);
    },
    // A live that is over never begins again.
    staleTime: ({ state: { data: isOver } }) => (isOver ? Infinity : STATE_KNOWN_MS),
    refetchInterval: ({ state: { data: isOver } }) => (isOver ? false : STATE_KNOWN_MS),
  });
