import { errorText } from '@/foundation/errors/errorText';
import { useTexts } from '@/foundation/i18n/texts';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { CoGuestErrorCode, useCoGuestState } from '@/live/seated/stores/coGuestState';

export type CoGuestKind = 'video' | 'mic';

export interface CoGuestRequestPanelProps {
  visible: boolean;
  liveID: string;
  onClose(): void;
  /** "applying" first; "idle" if the request failed. The host's answer comes as an event. */
  onStatusChange(status: 'idle' | 'applying', kind: CoGuestKind): void;
}

const ANY_SEAT = -1;
/** How long the host has for an answer. */
export const ANSWER_WITHIN_S = 30;

/** For a viewer: asks for a seat, with or without a camera. */
export function CoGuestRequestPanel(props: CoGuestRequestPanelProps) {
  const { visible, liveID, onClose, onStatusChange } = props;
  const t = useTexts();
  const { applyForSeat, cancelApplication } = useCoGuestState(liveID);
  const apply = (kind: CoGuestKind) => {
    onStatusChange('applying', kind);
    showToast({ text1: t('live.guest.applySent') });
    void applyForSeat({
      liveID,
      seatIndex: ANY_SEAT,
      timeout: ANSWER_WITHIN_S,
      onError(error) {
        const text1 =
          error.code === CoGuestErrorCode.NOT_SUPPORT
            ? t('seated.coGuest.notSupportCoGuest')
            : errorText(error, 'seated.toast.operationFailed');
        showToast({ type: 'error', text1 });
        onStatusChange('idle', kind);
        // Only the answer may be lost: the host could still take in somebody who has been told that it failed.
        if (error.code === undefined) void cancelApplication({ liveID });
      },
    });
  };
  return (
    <PostActionSheet
      visible={visible}
      title={t('seated.coGuest.waitingForAnchor')}
      cancelLabel={t('common.cancel')}
      actions={[
        {
          key: 'video',
          icon: 'videocam-outline',
          label: t('seated.coGuest.applyVideo'),
          onPress: () => apply('video'),
        },
        {
          key: 'mic',
          icon: 'mic-outline',
          label: t('seated.coGuest.applyAudio'),
          onPress: () => apply('mic'),
        },
      ]}
      onClose={onClose}
    />
  );
}
