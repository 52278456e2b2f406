import { hasAnswer } from '@/foundation/api/idempotentCall';
import { errorReason } from '@/foundation/errors/errorReason';
import { isRateLimitErrorMessage } from '@/foundation/errors/errorText';
import { t } from '@/foundation/i18n/texts';
import { isOffline } from '@/platform/device/network';

export interface InteractionNotice {
  title?: string;
  message: string;
}

/** In both languages: the service answers in that of its reader. */
const MUTED = /muted from|禁言/i;

/**
 * The notice for a failed comment or post: the user is muted or writes too often, what they answer is gone, or something
 * else went wrong.
 */
export function describeInteractionFailure(
  error: unknown,
  kind: 'comment' | 'post',
): InteractionNotice {
  const said = error instanceof Error ? error.message : '';
  const isComment = kind === 'comment';
  const title = t(isComment ? 'discover.commentFailed' : 'discover.postFailed');
  if (errorReason(error) === 'tooOften' || isRateLimitErrorMessage(said)) {
    return { title, message: t('failure.tooOften') };
  }
  if (errorReason(error) === 'notFound') return { title, message: t('discover.answeredGone') };
  // A comment without an answer may have been saved; sent again, it is recognised by its idempotency key.
  const isUnknown = isComment && !hasAnswer(error) && !isOffline();
  if (isUnknown || errorReason(error) === 'unconfirmed') {
    return { message: t('failure.unconfirmed') };
  }
  if (!MUTED.test(said)) return { title, message: t('discover.sendFailedHint') };
  return isComment
    ? { title: t('discover.cantComment'), message: t('discover.cantCommentHint') }
    : { title: t('discover.cantPost'), message: t('discover.cantPostHint') };
}
