import { createUgcReport, uploadEvidence, type UgcReportResult } from '@/foundation/api/reports';
import { t } from '@/foundation/i18n/texts';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { myId } from '@/foundation/session/perAccount';
import { attempt, toastExplained } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { CategoryKey, Reason } from './reasonCatalogue';
import { markReported } from './reportedTargets';

export interface ReportTarget {
  targetType: 'post' | 'user';
  /** The author of the post, or the person. */
  targetImUserId: string;
  postId?: string;
}

export interface ReportDraft {
  category: CategoryKey | null;
  reason: Reason | null;
  detail: string;
  /** On this device. */
  images: readonly string[];
}

export const MAX_DETAIL_LENGTH = 200;
export const MAX_SCREENSHOTS = 3;

/** Sends a report. Undefined after a failure, which is shown here; the draft stays for another try. */
export async function sendReport(
  target: ReportTarget,
  { reason, detail, images }: ReportDraft,
): Promise<UgcReportResult | undefined> {
  const me = myId();
  if (!reason || !me) return undefined;
  const { targetType, targetImUserId, postId } = target;
  const send = async () =>
    createUgcReport({
      targetImUserId,
      targetType,
      targetPostId: targetType === 'post' ? postId : undefined,
      reason: reason.reason,
      detail,
      evidenceImages: await uploadEvidence(images),
    });
  const sent = await attempt(
    () => beforeSignOut(send, 'chatMoreAlerts.reportNotSent'),
    toastExplained('chatMoreAlerts.reportFailed'),
  );
  if (!sent) return undefined;
  void markReported(targetType, targetType === 'post' ? (postId ?? '') : targetImUserId, me);
  return sent;
}

/** Shows the result above the page below the form. */
export function showReportOutcome(
  { id, deduped }: UgcReportResult,
  { targetType }: ReportTarget,
): void {
  if (deduped) {
    const isPost = targetType === 'post';
    const text1 = t(isPost ? 'postReport.alreadyToast' : 'postReport.alreadyUserToast');
    return showToast({ type: 'info', text1 });
  }
  showToast({
    type: 'success',
    text1: t('chatMoreAlerts.reportSubmitted'),
    text2: t('postReport.numberToast', { id }),
  });
}
