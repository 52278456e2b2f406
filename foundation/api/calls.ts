import { liveKitCallRequest } from './transport';

const callPath = (callId: string, what = '') => `/api/call/${encodeURIComponent(callId)}${what}`;
const post = (token: string, callId: string, what: string) =>
  liveKitCallRequest(token, callPath(callId, what), { method: 'POST' });

export const startLiveKitCall = (
  token: string,
  calleeImUserId: string,
  mediaType: 'audio' | 'video' = 'audio',
) =>
  liveKitCallRequest(token, '/api/call/start', {
    method: 'POST',
    body: { calleeImUserId, mediaType },
  });
export const getLiveKitCall = (token: string, callId: string) =>
  liveKitCallRequest(token, callPath(callId));
export const acceptLiveKitCall = (token: string, callId: string) => post(token, callId, '/accept');
export const rejectLiveKitCall = (token: string, callId: string) => post(token, callId, '/reject');
export const cancelLiveKitCall = (token: string, callId: string) => post(token, callId, '/cancel');
export const endLiveKitCall = (token: string, callId: string) => post(token, callId, '/end');
export const refreshLiveKitCallToken = (token: string, callId: string) =>
  post(token, callId, '/token');
