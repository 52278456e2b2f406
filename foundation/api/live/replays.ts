import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { id, listOf, maybeNumber, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { getApiBaseUrl } from '@/foundation/api/transport';
import { liveKey, sessionPath } from './liveCalls';

const replayPath = (replayId: string, what = '') =>
  `/api/live/replays/${encodeURIComponent(replayId)}${what}`;

/** A date-time text, milliseconds, or only month and day. */
const moment = z.catch(z.nullable(z.union([z.string(), z.number()])), null);

const replay = z.object({
  replayId: id,
  title: text,
  coverUrl: maybeText,
  durationSec: maybeNumber,
  viewCount: maybeNumber,
  playCount: maybeNumber,
  createdAt: moment,
  expireAt: moment,
  status: text,
  auditStatus: text,
  auditReason: maybeText,
  hostName: text,
  isOwner: z.catch(z.optional(z.boolean()), undefined),
  anchorImUserId: maybeText,
  /** In older records. */
  hostImUserId: maybeText,
  playUrl: maybeText,
});
/** The recording of a live, as the service describes it. */
export type LiveReplayRecord = z.infer<typeof replay>;
const replays = z.object({ items: listOf(replay) });

export const sessionReplayQuery = (sessionId: string) =>
  queryOptions({
    queryKey: [...liveKey, 'replay of', sessionId],
    queryFn: ({ signal }) =>
      api.get(sessionPath(sessionId, 'replay'), {
        read: replay,
        signal,
        failed: 'live.replay.loadFailed',
      }),
  });

export const replayQuery = (replayId: string) =>
  queryOptions({
    queryKey: [...liveKey, 'replay', replayId],
    // Replays may be taken down at any time, so each opening reads the record again.
    staleTime: 0,
    queryFn: ({ signal }) =>
      api.get(replayPath(replayId), { read: replay, signal, failed: 'live.replay.loadFailed' }),
  });

/** The user's own replays, failed and rejected ones included. */
export const ownReplaysQuery = queryOptions({
  queryKey: [...liveKey, 'replays', 'own'],
  queryFn: async ({ signal }) => {
    const call = { read: replays, query: { limit: 50 }, signal } as const;
    return (await api.get('/api/live/replays', { ...call, failed: 'live.replay.loadFailed' }))
      .items;
  },
});

export const readyReplaysQuery = queryOptions({
  queryKey: [...liveKey, 'replays', 'ready'],
  queryFn: async ({ signal }) => {
    const call = { read: replays, query: { limit: 12 }, signal } as const;
    return (await api.get('/api/live/replays/ready', { ...call, failed: 'live.replay.loadFailed' }))
      .items;
  },
});

export const deleteLiveReplay = (replayId: string) =>
  api.delete(replayPath(replayId), { failed: 'live.replay.loadFailed' });

export const createLiveReplayShare = (replayId: string) =>
  api.post(replayPath(replayId, '/share'), undefined, {
    read: z.object({ shareUrl: text }),
    failed: 'live.replay.loadFailed',
  });
/** The page that a shared replay opens. */
export const liveReplaySharePageUrl = (replayId: string) =>
  getApiBaseUrl() + replayPath(replayId, '/share/view');
