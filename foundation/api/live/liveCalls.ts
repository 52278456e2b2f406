export const LIVE_FAILED = 'live.common.actionFailed';

export const sessionPath = (sessionId: string, what: string) =>
  `/api/live/sessions/${encodeURIComponent(sessionId)}/${what}`;

/** The query key of all data about lives and replays. */
export const liveKey = ['live'] as const;
