import { apiError } from './apiError';
import { asFilledText, asNumber, asRecord, asText, type UnknownRecord } from './records';
import { getApiBaseUrl, liveAccessRequest, liveKitCallRequest } from './transport';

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
  /** This phone's time in ms; only for the host who started it. */
  startedAt?: number;
}

export interface LiveFeedItem {
  liveId: string;
  sessionId: string;
  title: string;
  hostImUserId: string;
  createdAt: number;
  viewerCountApprox: number;
  coverUrl: string;
}

const at = (sessionId: string, what: string) =>
  `/api/live/sessions/${encodeURIComponent(sessionId)}/${what}`;
const linkmic = (id: string, what: string) => `/api/live/linkmic/${encodeURIComponent(id)}/${what}`;
const replay = (id: string, what = '') => `/api/live/replays/${encodeURIComponent(id)}${what}`;
const post = (token: string, path: string, body?: object) =>
  liveKitCallRequest(token, path, { method: 'POST', body });
const get = (token: string, path: string) => liveKitCallRequest(token, path);

function sessionOf(data: unknown): LiveKitLiveSession {
  const sent = asRecord(data);
  const sessionId = asFilledText(sent.sessionId);
  if (!sessionId) throw apiError(-1, 'failure.liveIncomplete');
  return {
    liveId: sessionId,
    sessionId,
    roomName: asText(sent.roomName) ?? '',
    title: asText(sent.title) ?? '',
    role: asText(sent.role) ?? '',
    wsUrl: asText(sent.wsUrl) ?? '',
    token: asText(sent.token) ?? '',
    imGroupId: asText(sent.imGroupId) ?? '',
    anchorImUserId: asText(sent.anchorImUserId) ?? '',
    viewerCountApprox: asNumber(sent.viewerCountApprox) ?? 0,
    linkmicEnabled: sent.linkmicEnabled === true,
    recordEnabled: sent.recordEnabled === true,
  };
}

export async function startLiveKitLive(
  token: string,
  title: string,
  options: { recordEnabled?: boolean; coverUrl?: string } = {},
): Promise<LiveKitLiveSession> {
  const recordEnabled = options.recordEnabled === true;
  const coverUrl = options.coverUrl?.trim();
  const prepared = await post(token, '/api/live/sessions/prepare', {
    title: title.trim() || '直播',
    visibility: 'public',
    linkmicEnabled: true,
    recordEnabled,
    ...(coverUrl && { coverUrl }),
  });
  const { sessionId } = sessionOf(prepared);
  const session = sessionOf(await post(token, at(sessionId, 'go-live')));
  return {
    ...session,
    role: 'host',
    recordEnabled: session.recordEnabled || recordEnabled,
    startedAt: Date.now(),
  };
}

export async function joinLiveKitLive(token: string, sessionId: string, unlockPass?: string) {
  return sessionOf(
    await post(token, at(sessionId, 'join-token'), unlockPass ? { unlockPass } : {}),
  );
}

export async function endLiveKitLive(token: string, sessionId: string) {
  const ended = asRecord(await post(token, at(sessionId, 'end')));
  const liveId = asFilledText(ended.sessionId);
  if (!liveId) throw apiError(-1, 'failure.liveEndUnconfirmed');
  return { liveId, status: asText(ended.status) ?? '' };
}

export const heartbeatLiveKitLive = (token: string, sessionId: string, firstFrame: boolean) =>
  post(token, at(sessionId, 'heartbeat'), { firstFrame });

const feedItemOf = (item: UnknownRecord): LiveFeedItem => {
  const sessionId = asText(item.sessionId) ?? '';
  const startedAt = Date.parse(asText(item.startedAt) ?? '');
  return {
    liveId: sessionId,
    sessionId,
    title: asText(item.title) ?? '',
    hostImUserId: asText(item.anchorImUserId) ?? '',
    createdAt: Number.isNaN(startedAt) ? Date.now() : startedAt,
    viewerCountApprox: asNumber(item.viewerCountApprox) ?? 0,
    coverUrl: asText(item.coverUrl) ?? '',
  };
};

export async function listLiveKitLiveActive(token: string): Promise<{ items: LiveFeedItem[] }> {
  const { items } = asRecord(await get(token, '/api/live/feed?limit=30'));
  return { items: Array.isArray(items) ? items.map(asRecord).map(feedItemOf) : [] };
}

// ---- the audience ----

export const getLiveMuteStatus = (token: string, id: string) => get(token, at(id, 'mute-status'));
export const listLiveViewers = (token: string, id: string) => get(token, at(id, 'viewers'));
export const kickLiveViewer = (
  token: string,
  id: string,
  targetImUserId: string,
  reason?: string,
) => post(token, at(id, 'kick'), { targetImUserId, reason });
export const muteLiveViewer = (
  token: string,
  id: string,
  targetImUserId: string,
  durationSec = 600,
  reason?: string,
) => post(token, at(id, 'mute'), { targetImUserId, durationSec, reason });

// ---- guests on the microphone ----

export const applyLiveLinkmic = (token: string, id: string, reason?: string) =>
  post(token, at(id, 'linkmic/apply'), reason ? { reason } : {});
export const getMyLiveLinkmicApply = (token: string, id: string) =>
  get(token, at(id, 'linkmic/my-apply'));
export const listLiveLinkmicApplies = (token: string, id: string) =>
  get(token, at(id, 'linkmic/applies'));
export const decideLiveLinkmicApply = (
  token: string,
  applyId: string,
  decision: 'approve' | 'reject',
) => post(token, `/api/live/linkmic/applies/${encodeURIComponent(applyId)}/decide`, { decision });
export const listLiveLinkmicSeats = (token: string, id: string) => get(token, at(id, 'linkmic'));
export const markLiveLinkmicConnected = (token: string, id: string) =>
  post(token, linkmic(id, 'connected'));
export const leaveLiveLinkmic = (token: string, id: string) => post(token, linkmic(id, 'leave'));
export const kickLiveLinkmic = (token: string, id: string) => post(token, linkmic(id, 'kick'));

// ---- replays ----

export const getLiveSessionReplay = (token: string, id: string) => get(token, at(id, 'replay'));
export const listLiveReplays = (token: string, limit = 20) =>
  get(token, `/api/live/replays?limit=${limit}`);
export const listLiveReadyReplays = (token: string, limit = 20) =>
  get(token, `/api/live/replays/ready?limit=${limit}`);
export const getLiveReplay = (token: string, id: string) => get(token, replay(id));
export const deleteLiveReplay = (token: string, id: string) =>
  liveKitCallRequest(token, replay(id), { method: 'DELETE' });
export const createLiveReplayShare = (token: string, id: string) =>
  post(token, replay(id, '/share'));
/** The page that a shared replay opens. */
export const liveReplaySharePageUrl = (id: string) => getApiBaseUrl() + replay(id, '/share/view');

// ---- rooms behind a code ----

export const getLiveRoomAccessStatus = (token: string, roomId: string) =>
  liveAccessRequest(token, roomId, '');
export const setLiveRoomAccess = (token: string, roomId: string, accessCode: string) =>
  liveAccessRequest(token, roomId, '', { method: 'PUT', body: { accessCode } });
export const removeLiveRoomAccess = (token: string, roomId: string) =>
  liveAccessRequest(token, roomId, '', { method: 'DELETE' });
export const verifyLiveRoomAccess = (token: string, roomId: string, accessCode: string) =>
  liveAccessRequest(token, roomId, '/verify', { method: 'POST', body: { accessCode } });
