import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import {
  count,
  flag,
  id,
  listOf,
  made,
  maybeNumber,
  maybeText,
  text,
} from '@/foundation/schemas/schemas';
import { api } from './client';
import { getApiBaseUrl } from './transport';

const FAILED = 'live.common.actionFailed';

/** A live room as one who is in it needs it. */
export interface LiveKitLiveSession {
  liveId: string;
  sessionId: string;
  roomName: string;
  title: string;
  role: string;
  wsUrl: string;
  token: string;
  imGroupId: string;
  anchorImUserId: string;
  viewerCountApprox: number;
  linkmicEnabled: boolean;
  recordEnabled: boolean;
  /** In ms of this phone; only the host needs it. */
  startedAt?: number;
  /** What was there before this phone came in; only the host needs it. */
  likes: number;
  mostWatching: number;
}

const at = (sessionId: string, what: string) =>
  `/api/live/sessions/${encodeURIComponent(sessionId)}/${what}`;
const linkmic = (linkId: string, what: string) =>
  `/api/live/linkmic/${encodeURIComponent(linkId)}/${what}`;
const replayPath = (replayId: string, what = '') =>
  `/api/live/replays/${encodeURIComponent(replayId)}${what}`;

const begun = z.object({ sessionId: id });
const session = made(
  z.object({
    sessionId: id,
    roomName: text,
    title: text,
    role: text,
    wsUrl: text,
    token: text,
    imGroupId: text,
    anchorImUserId: text,
    viewerCountApprox: count,
    // On unless the service says otherwise.
    linkmicEnabled: z.catch(z.boolean(), true),
    recordEnabled: flag,
    soFar: z.catch(z.optional(z.object({ ms: count, likes: count, watching: count })), undefined),
  }),
  ({ soFar, ...sent }): LiveKitLiveSession => ({
    ...sent,
    liveId: sent.sessionId,
    startedAt: soFar && Date.now() - soFar.ms,
    likes: soFar?.likes ?? 0,
    mostWatching: soFar?.watching ?? 0,
  }),
);

export async function startLiveKitLive(
  title: string,
  { recordEnabled, coverUrl }: { recordEnabled: boolean; coverUrl?: string },
): Promise<LiveKitLiveSession> {
  const cover = coverUrl?.trim();
  const prepared = await api.post(
    '/api/live/sessions/prepare',
    {
      title: title.trim() || '直播',
      visibility: 'public',
      linkmicEnabled: true,
      ...(recordEnabled && { recordEnabled }),
      ...(cover && { coverUrl: cover }),
    },
    { read: begun, failed: 'failure.liveIncomplete' },
  );
  const live = await api.post(at(prepared.sessionId, 'go-live'), undefined, {
    read: session,
    failed: 'failure.liveIncomplete',
  });
  return {
    ...live,
    role: 'host',
    recordEnabled: live.recordEnabled || recordEnabled,
    startedAt: Date.now(),
  };
}

export const joinLiveKitLive = (sessionId: string, unlockPass?: string) =>
  api.post(at(sessionId, 'join-token'), unlockPass ? { unlockPass } : {}, {
    read: session,
    failed: 'failure.liveIncomplete',
  });

export const endLiveKitLive = (sessionId: string) =>
  api.post(at(sessionId, 'end'), undefined, {
    read: begun,
    failed: 'failure.liveEndUnconfirmed',
  });

export const heartbeatLiveKitLive = (sessionId: string, firstFrame: boolean) =>
  api.post(at(sessionId, 'heartbeat'), { firstFrame }, { failed: FAILED });

export interface LiveFeedItem {
  liveId: string;
  sessionId: string;
  title: string;
  hostImUserId: string;
  /** Empty where the service doesn't tell. */
  hostName: string;
  /** Null where the service doesn't tell. */
  viewerCountApprox: number | null;
  coverUrl: string;
}

const feedItem = made(
  z.object({
    sessionId: id,
    title: text,
    anchorImUserId: text,
    hostName: text,
    viewerCountApprox: maybeNumber,
    coverUrl: text,
  }),
  ({ anchorImUserId, ...item }): LiveFeedItem => ({
    ...item,
    liveId: item.sessionId,
    hostImUserId: anchorImUserId,
  }),
);

const MOST_LIVES = 30;

/** The lives that run now. */
export const liveFeedQuery = queryOptions({
  queryKey: ['live', 'feed'],
  // Lives come and go: whoever looks again sees them as they are.
  staleTime: 0,
  queryFn: async ({ signal }) => {
    const read = z.object({ items: listOf(feedItem) });
    const query = { limit: MOST_LIVES };
    return (await api.get('/api/live/feed', { read, query, signal, failed: FAILED })).items;
  },
});

/** Whether a live that somebody has shared is over. Of more than the list holds, nothing is known. */
export const isLiveOver = (lives: readonly LiveFeedItem[], sessionId: string): boolean =>
  lives.length < MOST_LIVES && !lives.some((live) => live.sessionId === sessionId);

// ---- the audience ----

const standing = z.object({ muted: flag, kicked: flag });
export type LiveMuteStatus = z.infer<typeof standing>;
export const getLiveMuteStatus = (sessionId: string) =>
  api.get(at(sessionId, 'mute-status'), { read: standing, failed: FAILED });

const viewer = z.object({
  imUserId: id,
  name: text,
  joinedAt: maybeText,
  onMic: flag,
  isAnchor: flag,
  isPublisher: flag,
});
export type LiveViewer = z.infer<typeof viewer>;
export const listLiveViewers = (sessionId: string) =>
  api.get(at(sessionId, 'viewers'), {
    read: z.object({ items: listOf(viewer) }),
    failed: 'live.hostPanel.refreshFailed',
  });

export const muteLiveViewer = (sessionId: string, targetImUserId: string, durationSec = 600) =>
  api.post(
    at(sessionId, 'mute'),
    { targetImUserId, durationSec },
    { failed: 'live.hostPanel.muteFailed' },
  );
export const kickLiveViewer = (sessionId: string, targetImUserId: string) =>
  api.post(at(sessionId, 'kick'), { targetImUserId }, { failed: 'live.hostPanel.kickFailed' });

// ---- guests on stage ----

export const applyLiveLinkmic = (sessionId: string) =>
  api.post(at(sessionId, 'linkmic/apply'), {}, { failed: 'live.guest.applyFailed' });

const ownApply = z.object({
  apply: z.catch(z.nullable(z.object({ status: text, linkId: text })), null),
});
export const getMyLiveLinkmicApply = (sessionId: string) =>
  api.get(at(sessionId, 'linkmic/my-apply'), { read: ownApply, failed: FAILED });

const apply = z.object({ applyId: id, applicantImUserId: text, reason: text });
export type LinkmicApply = z.infer<typeof apply>;
export const listLiveLinkmicApplies = (sessionId: string) =>
  api.get(at(sessionId, 'linkmic/applies'), {
    read: z.object({ items: listOf(apply) }),
    failed: 'live.hostPanel.refreshFailed',
  });
export const decideLiveLinkmicApply = (applyId: string, decision: 'approve' | 'reject') =>
  api.post(
    `/api/live/linkmic/applies/${encodeURIComponent(applyId)}/decide`,
    { decision },
    { failed: decision === 'approve' ? 'live.guest.promoteFailed' : FAILED },
  );

const seat = z.object({
  linkId: id,
  imUserId: text,
  role: text,
  status: text,
  layoutPosition: maybeNumber,
});
export type LinkmicSeat = z.infer<typeof seat>;
export const listLiveLinkmicSeats = (sessionId: string) =>
  api.get(at(sessionId, 'linkmic'), {
    read: z.object({ items: listOf(seat) }),
    failed: 'live.hostPanel.refreshFailed',
  });
export const markLiveLinkmicConnected = (linkId: string) =>
  api.post(linkmic(linkId, 'connected'), undefined, { failed: FAILED });
export const leaveLiveLinkmic = (linkId: string) =>
  api.post(linkmic(linkId, 'leave'), undefined, { failed: 'live.guest.leaveMicFailed' });
export const kickLiveLinkmic = (linkId: string) =>
  api.post(linkmic(linkId, 'kick'), undefined, { failed: 'live.guest.leaveMicFailed' });

// ---- replays ----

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
/** What a live has left behind, as the service tells of it. */
export type LiveReplayRecord = z.infer<typeof replay>;
const replays = z.object({ items: listOf(replay) });

export const sessionReplayQuery = (sessionId: string) =>
  queryOptions({
    queryKey: ['live', 'replay of', sessionId],
    queryFn: ({ signal }) =>
      api.get(at(sessionId, 'replay'), { read: replay, signal, failed: 'live.replay.loadFailed' }),
  });

export const replayQuery = (replayId: string) =>
  queryOptions({
    queryKey: ['live', 'replay', replayId],
    // It may be taken down at any time: whoever opens it again is told.
    staleTime: 0,
    queryFn: ({ signal }) =>
      api.get(replayPath(replayId), { read: replay, signal, failed: 'live.replay.loadFailed' }),
  });

/** Those of whoever is signed in, whatever became of them. */
export const ownReplaysQuery = queryOptions({
  queryKey: ['live', 'replays', 'own'],
  queryFn: async ({ signal }) => {
    const call = { read: replays, query: { limit: 50 }, signal } as const;
    return (await api.get('/api/live/replays', { ...call, failed: 'live.replay.loadFailed' }))
      .items;
  },
});

export const readyReplaysQuery = queryOptions({
  queryKey: ['live', 'replays', 'ready'],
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

// ---- rooms behind a code ----

const access = (roomId: string, what = '') =>
  `/api/live/rooms/${encodeURIComponent(roomId)}/access${what}`;
const ACCESS_FAILED = 'failure.liveAccess';

export const liveRoomAccessQuery = (roomId: string) =>
  queryOptions({
    queryKey: ['live', 'access', roomId],
    queryFn: ({ signal }) =>
      api.get(access(roomId), {
        read: z.object({ required: flag }),
        signal,
        failed: ACCESS_FAILED,
      }),
  });
export const setLiveRoomAccess = (roomId: string, accessCode: string) =>
  api.put(access(roomId), { accessCode }, { failed: ACCESS_FAILED });
export const removeLiveRoomAccess = (roomId: string) =>
  api.delete(access(roomId), { failed: ACCESS_FAILED });
export const verifyLiveRoomAccess = (roomId: string, accessCode: string) =>
  api.post(
    access(roomId, '/verify'),
    { accessCode },
    { read: z.object({ verified: flag }), failed: ACCESS_FAILED },
  );
