export const LIVE_FAILED = 'live.common.actionFailed';

export const sessionPath = (sessionId: string, what: string) =>
  `/api/live/sessions/${encodeURIComponent(sessionId)}/${what}`;
