import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useDebouncedValue } from '@/foundation/flow/useDebouncedValue';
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
  /** In the list. */
  place: number;
  onPress(): void;
}

/** A double tap on the answer to somebody must not answer whoever moves into their place. */
const MOVED_MS = 500;

/** A viewer who asks for a seat. The row goes once the room has handled the answer. */
export function ApplicantRow({ liveID, user, place, onPress }: ApplicantRowProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { userID, avatarURL } = user;
  const name = liveUserName(user);
  const { acceptApplication, rejectApplication } = useCoGuestState(liveID);
  const hasMoved = useDebouncedValue(String(place), MOVED_MS) !== String(place);
  const [isAnswered, setAnswered] = useState(false);
  const { run, isRunning } = useAction(async (answer: typeof acceptApplication) => {
    await runLiveOperation(answer, { liveID, userID });
    setAnswered(true);
  }, 'seated.toast.operationFailed');
  const isBusy = isRunning || isAnswered;
  const give = (answer: typeof acceptApplication) => {
    if (!hasMoved) void run(answer);
  };
  return (
    <UserRowWithAction user={{ userID, name, avatar: avatarURL }} onPress={onPress}>
      <Tappable
        aria-label={`${t('seated.coGuest.reject')}: ${name}`}
        disabled={isBusy}
        onPress={() => give(rejectApplication)}
        style={styles.reject}
      >
        <Icon name="close" size={22} color={v9.textSub} />
      </Tappable>
      <Button
        kind="small"
        label={t('seated.coGuest.accept')}
        loading={isBusy}
        onPress={() => give(acceptApplication)}
      />
    </UserRowWithAction>
  );
}

const styles = StyleSheet.create({
  reject: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
