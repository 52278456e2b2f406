import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { id, listOf, maybeNumber, text } from '@/foundation/schemas/schemas';
import { LIVE_FAILED, sessionPath } from './liveCalls';

const linkmic = (linkId: string, what: string) =>
  `/api/live/linkmic/${encodeURIComponent(linkId)}/${what}`;

export const applyLiveLinkmic = (sessionId: string, reason?: string) =>
  api.post(
    sessionPath(sessionId, 'linkmic/apply'),
    { reason },
    { failed: 'live.guest.applyFailed' },
  );

const ownApply = z.object({
  apply: z.catch(z.nullable(z.object({ status: text, linkId: text })), null),
});
export const getMyLiveLinkmicApply = (sessionId: string) =>
  api.get(sessionPath(sessionId, 'linkmic/my-apply'), { read: ownApply, failed: LIVE_FAILED });

const apply = z.object({ applyId: id, applicantImUserId: text, reason: text });
export type LinkmicApply = z.infer<typeof apply>;
export const listLiveLinkmicApplies = (sessionId: string) =>
  api.get(sessionPath(sessionId, 'linkmic/applies'), {
    read: z.object({ items: listOf(apply) }),
    failed: 'live.hostPanel.refreshFailed',
  });
export const decideLiveLinkmicApply = (applyId: string, decision: 'approve' | 'reject') =>
  api.post(
    `/api/live/linkmic/applies/${encodeURIComponent(applyId)}/decide`,
    { decision },
    { failed: decision === 'approve' ? 'live.guest.promoteFailed' : LIVE_FAILED },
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
  api.get(sessionPath(sessionId, 'linkmic'), {
    read: z.object({ items: listOf(seat) }),
    failed: 'live.hostPanel.refreshFailed',
  });
export const markLiveLinkmicConnected = (linkId: string) =>
  api.post(linkmic(linkId, 'connected'), undefined, { failed: LIVE_FAILED });
export const leaveLiveLinkmic = (linkId: string) =>
  api.post(linkmic(linkId, 'leave'), undefined, { failed: 'live.guest.leaveMicFailed' });
export const kickLiveLinkmic = (linkId: string) =>
  api.post(linkmic(linkId, 'kick'), undefined, { failed: 'live.guest.leaveMicFailed' });
