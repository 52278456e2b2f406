import { errorText } from '@/foundation/errors/errorText';
import { useTexts } from '@/foundation/i18n/texts';
import { Button } from '@/foundation/ui/Button';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { UserRowWithAction } from '@/social/contacts/UserRowWithAction';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveInfo } from '@/platform/liveRooms/records';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import {
  CoHostLayoutTemplate,
  ConnectionCode,
  useCoHostState,
} from '@/live/seated/stores/coHostState';
import { LiveOperationError } from '@/live/seated/stores/operation';
import { liveUserName } from '@/live/seated/panels/liveUserName';

interface InviteRowProps {
  /** The user's own room. */
  liveID: string;
  room: LiveInfo;
  isInvited: boolean;
  /** Called for a tap on the host's name. */
  onPerson(): void;
}

/** How long the other host has for an answer. */
const ANSWER_WITHIN_S = 30;

/** Another host, who can be invited. */
export function InviteRow({ liveID, room, isInvited, onPerson }: InviteRowProps) {
  const t = useTexts();
  const { applicants } = useCoGuestState(liveID);
  const { requestHostConnection } = useCoHostState(liveID);
  const invite = useAction(
    () =>
      runLiveOperation(requestHostConnection, {
        liveID,
        targetHostLiveID: room.liveID,
        layoutTemplate: CoHostLayoutTemplate.HOST_DYNAMIC_GRID,
        timeout: ANSWER_WITHIN_S,
        extensionInfo: '',
      }),
    toastFailure((error) => {
      const isBusy =
        error instanceof LiveOperationError && error.code === ConnectionCode.CONNECTING_OTHER_ROOM;
      return isBusy
        ? t('seated.coHost.hostBusy')
        : errorText(error, 'seated.toast.operationFailed');
    }),
  );
  const press = () => {
    if (isInvited) return;
    if (applicants.length > 0) {
      showToast({ type: 'error', text1: t('seated.coHost.answerFirst') });
    } else void invite.run();
  };
  const { userID, avatarURL } = room.liveOwner;
  const name = liveUserName(room.liveOwner);
  // A live without a title bears its host's name.
  const about = room.liveName === name ? undefined : room.liveName;
  return (
    <UserRowWithAction user={{ userID, name, avatar: avatarURL, about }} onPress={onPerson}>
      <Button
        kind="small"
        label={t(isInvited ? 'seated.coHost.inviting' : 'seated.coHost.inviteHost')}
        disabled={isInvited}
        loading={invite.isRunning}
        onPress={press}
      />
    </UserRowWithAction>
  );
}
