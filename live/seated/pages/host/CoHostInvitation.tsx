import { useEffect, useEffectEvent, useState } from 'react';
import { t as say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { useRejectApplicantsWhileInviting } from '@/live/seated/panels/hosts/useRejectApplicantsWhileInviting';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { useCoHostState } from '@/live/seated/stores/coHostState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { CoHost } from '@/platform/liveRooms/records';

const toastInfo = (key: PlainTextKey) => showToast({ type: 'info', text1: say(key) });

/** Another host's request to link the rooms, or their answer to the user's own. */
export function CoHostInvitation({ liveID, ownID }: { liveID: string; ownID: string }) {
  const t = useTexts();
  const { connected: seated, applicants } = useCoGuestState(liveID);
  const { applicant, acceptHostConnection, rejectHostConnection, addCoHostListener } =
    useCoHostState(liveID);
  const [inviter, setInviter] = useState<CoHost | null>(null);
  // The news of its end doesn't reach a phone whose connection is lost; the state comes with the next one.
  const isOpen = inviter !== null && inviter.liveID === applicant?.liveID;

  useRejectApplicantsWhileInviting(liveID, isOpen);

  const receive = useEffectEvent((host: CoHost) => {
    // Guests and open requests for seats come before another host.
    if (seated.length > 1 || applicants.length > 0) {
      void rejectHostConnection({ liveID, fromHostLiveID: host.liveID });
    } else setInviter(host);
  });
  const listen = useEffectEvent(() => [
    addCoHostListener('onCoHostRequestReceived', ({ inviter: host }) => receive(host)),
    addCoHostListener('onCoHostRequestAccepted', () => toastInfo('seated.anchor.coHostAccepted')),
    addCoHostListener('onCoHostRequestRejected', () => toastInfo('seated.anchor.coHostRejected')),
    addCoHostListener('onCoHostRequestTimeout', ({ invitee }) => {
      if (invitee.userID === ownID) setInviter(null);
      else toastInfo('seated.anchor.coHostTimeout');
    }),
  ]);
  useEffect(() => {
    const stops = listen();
    return () => stops.forEach((stop) => stop());
  }, [liveID]);

  const answer = useAction(async (isAccepted: boolean) => {
    if (!inviter) return;
    const run = isAccepted ? acceptHostConnection : rejectHostConnection;
    setInviter(null);
    await runLiveOperation(run, { liveID, fromHostLiveID: inviter.liveID });
  }, 'seated.toast.operationFailed');
  return (
    <ThemedConfirmDialog
      visible={isOpen}
      message={inviter ? t('seated.anchor.coHostInvite', { name: liveUserName(inviter) }) : ''}
      cancelText={t('seated.anchor.reject')}
      confirmText={t('seated.anchor.accept')}
      onCancel={() => void answer.run(false)}
      // It comes unasked: a tap that was meant for the room decides nothing.
      onDismiss={() => undefined}
      onConfirm={() => void answer.run(true)}
    />
  );
}
