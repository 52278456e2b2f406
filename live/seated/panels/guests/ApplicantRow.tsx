import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { UserRowWithAction } from '@/social/contacts/UserRowWithAction';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveUser } from '@/platform/liveRooms/records';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { liveUserName } from '@/live/seated/panels/liveUserName';

interface ApplicantRowProps {
  liveID: string;
  user: LiveUser;
  onPress(): void;
}

/** A viewer who asks for a seat. The row goes once the room has handled the answer. */
export function ApplicantRow({ liveID, user, onPress }: ApplicantRowProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { userID, avatarURL } = user;
  const name = liveUserName(user);
  const { acceptApplication, rejectApplication } = useCoGuestState(liveID);
  const { run, isRunning } = useAction(
    (answer: typeof acceptApplication) => runLiveOperation(answer, { liveID, userID }),
    'seated.toast.operationFailed',
  );
  return (
    <UserRowWithAction user={{ userID, name, avatar: avatarURL }} onPress={onPress}>
      <Tappable
        aria-label={`${t('seated.coGuest.reject')}: ${name}`}
        disabled={isRunning}
        onPress={() => void run(rejectApplication)}
        style={styles.reject}
      >
        <Icon name="close" size={22} color={v9.textSub} />
      </Tappable>
      <Button
        kind="small"
        label={t('seated.coGuest.accept')}
        loading={isRunning}
        onPress={() => void run(acceptApplication)}
      />
    </UserRowWithAction>
  );
}

const styles = StyleSheet.create({
  reject: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
