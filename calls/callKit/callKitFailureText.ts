import { hasAnswer } from '@/foundation/api/idempotentCall';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorText } from '@/foundation/errors/errorText';
import { t } from '@/foundation/i18n/texts';

/** Why a call through the call kit didn't start; where nobody has said why, what it may have been. */
export const callKitFailureText = (error: unknown): string =>
  hasAnswer(error) || errorReason(error) === 'offline'
    ? errorText(error, 'call.callFailed')
    : `${t('call.callFailed')}\n\n${t('call.failedHint')}`;
