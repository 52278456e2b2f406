import { useState } from 'react';
import type { UgcReportResult } from '@/foundation/api/reports';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import { useAction } from '@/foundation/ui/useAction';
import { DetailStep } from './DetailStep';
import { ReasonStep } from './ReasonStep';
import { MAX_DETAIL_LENGTH, sendReport, showReportOutcome, type ReportDraft } from './reportFlow';
import { SuccessStep } from './SuccessStep';

export interface ReportPostFlowModalProps {
  /** Keep the component mounted while it is hidden, so that it can slide away. */
  visible: boolean;
  postId?: string;
  /** A post when left out. */
  targetType?: 'post' | 'user';
  /** The reported person, or the author of the reported post. */
  targetImUserId: string;
  initialDetail?: string;
  /** Called when the form is closed without a report. */
  onClose: () => void;
  /** Called when the form is closed after a report. */
  onComplete: () => void;
}

/** The form to report a post or a person, in three steps. Call `guardReport` before opening it. */
export function ReportPostFlowModal(props: ReportPostFlowModalProps) {
  const { visible, postId, targetType, targetImUserId, initialDetail } = props;
  const asked = JSON.stringify([postId, targetType, targetImUserId, initialDetail]);
  const [opening, setOpening] = useState({ visible, asked, count: 0 });
  // Each opening begins with an empty form; while sliding away, the old one stays.
  if (visible && !(opening.visible && opening.asked === asked)) {
    setOpening({ visible, asked, count: opening.count + 1 });
  } else if (visible !== opening.visible) {
    setOpening({ ...opening, visible });
  }
  return <ReportFlow key={opening.count} {...props} />;
}

function ReportFlow(props: ReportPostFlowModalProps) {
  const { visible, postId, targetType = 'post', targetImUserId, initialDetail = '' } = props;
  const { onClose, onComplete } = props;
  const target = { postId, targetType, targetImUserId };
  const [step, setStep] = useState<'reason' | 'detail'>('reason');
  const [draft, setDraft] = useState<ReportDraft>({
    category: null,
    reason: null,
    detail: initialDetail.slice(0, MAX_DETAIL_LENGTH),
    images: [],
  });
  const [sent, setSent] = useState<UgcReportResult>();

  const { run: send, isRunning: isSending } = useAction(async () => {
    const outcome = await sendReport(target, draft);
    if (outcome) setSent(outcome);
  }, 'chatMoreAlerts.reportFailed');
  const complete = (outcome: UgcReportResult) => {
    onComplete();
    showReportOutcome(outcome, target);
  };
  const goBack = () => {
    if (isSending) return;
    if (sent) complete(sent);
    else if (step === 'detail') setStep('reason');
    else onClose();
  };
  return (
    <AppModal visible={visible} onRequestClose={goBack} comes="fromBelow">
      {sent ? (
        <SuccessStep sent={sent} targetType={targetType} onDone={() => complete(sent)} />
      ) : step === 'reason' ? (
        <ReasonStep
          target={target}
          draft={draft}
          onChange={setDraft}
          onBack={goBack}
          onNext={() => setStep('detail')}
        />
      ) : (
        <DetailStep
          target={target}
          draft={draft}
          onChange={setDraft}
          onBack={goBack}
          isSending={isSending}
          onSend={() => void send()}
        />
      )}
    </AppModal>
  );
}
