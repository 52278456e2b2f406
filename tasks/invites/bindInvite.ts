import { ApiError } from '@/foundation/api/apiError';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { bindTaskCenterInvite, type InviteBindResult } from '@/foundation/api/taskCenter/invites';
import { errorText } from '@/foundation/errors/errorText';
import { phraseText, t, type PlainTextKey, type Translate } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';

export type InviteBindOutcome = 'bound' | 'boundBefore' | 'refused';

/** Any message of the server means a refusal; an earlier binding stays. */
function outcomeOf({ status, message, alreadyBound }: InviteBindResult): InviteBindOutcome {
  if (alreadyBound) return 'boundBefore';
  return status === 'invalid' || message.trim() !== '' ? 'refused' : 'bound';
}

const TOASTS = { bound: 'success', boundBefore: 'info', refused: 'error' } as const;

/** Binds an invite code and shows the result; errors are left to the caller. */
export async function bindInviteWithToast(code: string): Promise<InviteBindOutcome> {
  const bind = () => bindTaskCenterInvite(code);
  // A code counts once, so after a lost answer the same call tells what became of it.
  const result = await confirmedChange(bind, bind);
  const outcome = outcomeOf(result);
  showToast({ type: TOASTS[outcome], text1: resolveInviteBindResultText(result, t) });
  return outcome;
}

type InviteKey = Extract<PlainTextKey, `taskCenter.invite.${string}`>;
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

function resolveInviteBindResultText(result: InviteBindResult, t: Translate): string {
  const { message, invalidReason, alreadyBound, status } = result;
  if (message.trim()) return message;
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

export function resolveInviteBindErrorText(error: unknown): string {
  const known = SERVER_TEXTS[wordsOf(error)];
  return known ? phraseText(known) : errorText(error, 'assets.loadFailed');
}

/** Whether another try with the same code can't change the answer. */
export const isPermanentInviteRefusal = (error: unknown): boolean =>
  error instanceof ApiError && (error.code === 400 || /invalid|邀请码|self/.test(wordsOf(error)));
