import { errorReason } from '@/foundation/errors/errorReason';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** Nobody reads that an appeal has failed which may have been taken. */
export function showAppealFailure(failed: PlainTextKey, error: unknown, detail: string): void {
  const isUnknown = errorReason(error) === 'unconfirmed';
  const words = isUnknown ? { text1: detail } : { text1: t(failed), text2: detail };
  showToast({ type: 'error', ...words });
}
