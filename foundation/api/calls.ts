import * as z from 'zod/mini';
import { id, text } from '@/foundation/schemas/schemas';
import { api } from './client';

const call = (callId: string, what = '') => `/api/call/${encodeURIComponent(callId)}${what}`;
const told = { failed: 'failure.call' } as const;

const standing = z.object({ status: text });
/** The address of the call's room, and the token to join it. */
const joinInfo = z.object({ wsUrl: text, token: text });
export type LiveKitCallJoinInfo = z.infer<typeof joinInfo>;
const joining = { read: joinInfo, ...told };

interface NewCall {
  calleeImUserId: string;
  mediaType: 'audio' | 'video';
  /**
   * Chosen by the app, so that a call whose answer was lost can be found and withdrawn. The service may return another
   * id.
   */
  callId: string;
  /** The seconds until an unanswered call ends; the service's own time if missing. */
  timeout?: number;
}

/** Starting and ending a call take its own access token, since the user may have signed out by then. */
export const startLiveKitCall = (begun: NewCall, token?: string) =>
  api.post('/api/call/start', begun, {
    read: z.object({ callId: id, status: text }),
    token,
    ...told,
  });
export const getLiveKitCall = (callId: string, signal?: AbortSignal) =>
  api.get(call(callId), { read: standing, signal, ...told });
export const acceptLiveKitCall = (callId: string) =>
  api.post(call(callId, '/accept'), undefined, joining);
export const refreshLiveKitCallToken = (callId: string) =>
  api.post(call(callId, '/token'), undefined, joining);
const ending = (what: string) => (callId: string, token?: string) =>
  api.post(call(callId, what), undefined, { token, ...told });
export const rejectLiveKitCall = ending('/reject');
export const cancelLiveKitCall = ending('/cancel');
export const endLiveKitCall = ending('/end');
