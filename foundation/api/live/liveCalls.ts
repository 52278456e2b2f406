export const LIVE_FAILED = 'live.common.actionFailed';

export const sessionPath = (sessionId: string, what: string) =>
  `/api/live/sessions/${encodeURIComponent(sessionId)}/${what}`;

/** Of everything that is read of lives and replays. */
export const liveKey = ['live'] as const;
