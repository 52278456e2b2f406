/*
 * Reads the user's invite code with the people it brought, and binds somebody else's code to the
 * user. Binding doesn't touch the cached invite query.
 */
import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { count, flag, id, listOf, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { ensureDeviceFingerprint, getDeviceFingerprint } from '@/foundation/api/fingerprint';
import { readOptions, taskPath, taskCenterKey } from './taskCalls';

const invite = z.object({
  code: text,
  effectiveCount: count,
  availableLotteryChances: count,
  relations: listOf(z.object({ inviteeId: id, registeredAt: text, status: text })),
});
export type TaskCenterInviteInfo = z.infer<typeof invite>;
export type TaskCenterInviteRelation = TaskCenterInviteInfo['relations'][number];

export const taskCenterInviteQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'invite'],
    // Sends the fingerprint known at this moment, without waiting for one.
    queryFn: ({ signal }) =>
      api.get(taskPath('invite'), {
        ...readOptions(invite),
        signal,
        query: { deviceFingerprint: getDeviceFingerprint() },
      }),
  });

const inviteBindResult = z.object({
  status: text,
  message: text,
  invalidReason: text,
  alreadyBound: flag,
});
export type InviteBindResult = z.infer<typeof inviteBindResult>;

export async function bindTaskCenterInvite(code: string): Promise<InviteBindResult> {
  // Awaited first, because the request carries it; a failure here ends the call before anything is
  // posted.
  const deviceFingerprint = await ensureDeviceFingerprint();
  // Always true: the service decides by itself who is new.
  const request = { code, deviceFingerprint, isNewUser: true };
  // Returns the service's verdict as data: `status`, `invalidReason` and `alreadyBound` have to be
  // looked at even when the call succeeds.
  return api.post(taskPath('invite/bind'), request, readOptions(inviteBindResult));
}
