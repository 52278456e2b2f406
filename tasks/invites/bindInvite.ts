import * as z from 'zod/mini';
import { ApiError } from '@/foundation/api/apiError';
import { api } from '@/foundation/api/client';
import { ensureDeviceFingerprint } from '@/foundation/api/fingerprint';
import { errorText } from '@/foundation/errors/errorText';
import { say, type TextKey, type Translate } from '@/foundation/i18n/texts';
import { flag } from '@/foundation/schemas/schemas';

const said = z.catch(z.optional(z.string()), undefined);
const bindResult = z.object({
  status: said,
  message: said,
  invalidReason: said,
  alreadyBound: flag,
});
export type InviteBindResult = Partial<z.infer<typeof bindResult>>;

export async function bindTaskCenterInvite(request: {
  code: string;
  isNewUser: boolean;
}): Promise<InviteBindResult> {
  const deviceFingerprint = await ensureDeviceFingerprint();
  return api.post(
    '/api/task-center/invite/bind',
    { ...request, deviceFingerprint },
    { read: bindResult, failed: 'assets.loadFailed', limitMs: 15_000 },
  );
}

/** Any message of the server is a refusal. */
export const isRefused = ({ status, message }: InviteBindResult): boolean =>
  status === 'invalid' || !!message?.trim();

type InviteKey = Extract<TextKey, `taskCenter.invite.${string}`>;
const REASONS: Partial<Record<string, InviteKey>> = {
  missing_code: 'taskCenter.invite.bindMissingCode',
  invalid_code: 'taskCenter.invite.bindInvalidCode',
  self_invite: 'taskCenter.invite.bindSelf',
  existing_user: 'taskCenter.invite.bindExistingUser',
  same_device_as_inviter: 'taskCenter.invite.bindSameDevice',
  same_device: 'taskCenter.invite.bindSameDevice',
  same_ip_limit: 'taskCenter.invite.bindSameNetwork',
  same_ip: 'taskCenter.invite.bindSameNetwork',
  same_ip_as_inviter: 'taskCenter.invite.bindSameNetwork',
};

export function resolveInviteBindResultText(result: InviteBindResult, t: Translate): string {
  const { message, invalidReason = '', alreadyBound, status } = result;
  if (message?.trim()) return message;
  const reason = REASONS[invalidReason];
  if (reason) return t(reason);
  if (alreadyBound) return t('taskCenter.invite.bindAlreadyBound');
  return t(
    status === 'invalid' ? 'taskCenter.invite.bindUnknown' : 'taskCenter.invite.bindSuccess',
  );
}

const SERVER_TEXTS: Partial<Record<string, InviteKey>> = {
  'invalid invite code': 'taskCenter.invite.bindInvalidCode',
  'cannot invite yourself': 'taskCenter.invite.bindSelf',
  'invite code is required': 'taskCenter.invite.bindMissingCode',
};

const wordsOf = (error: unknown) =>
  error instanceof ApiError ? (error.serverText?.trim().toLowerCase() ?? '') : '';

export function inviteBindErrorText(error: unknown): string {
  const known = SERVER_TEXTS[wordsOf(error)];
  return known ? say(known) : errorText(error, 'assets.loadFailed');
}

/** Whether another try with the same code can't change the answer. */
export const isInviteRefusalFinal = (error: unknown): boolean =>
  error instanceof ApiError && (error.code === 400 || /invalid|邀请码|self/.test(wordsOf(error)));
