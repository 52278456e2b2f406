import { useState } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { AddFriendEntry } from '@/foundation/people/privacy';
import { Button } from '@/foundation/ui/Button';
import { useAction } from '@/foundation/ui/useAction';
import { queryClient } from '@/foundation/query/queryClient';
import { myId } from '@/foundation/session/perAccount';
import { StoreName } from '@/platform/im/constants';
import type { FriendApplication } from '@/platform/im/models';
import { isFriendApplicationExpired } from '@/social/contacts/applicationHistory';
import {
  acceptFriendApplication,
  isIncomingFriendApplication,
} from '@/social/contacts/friendApplications';
import { personAsked, sendFriendRequest } from '../addFriend';
import type { Person } from '../person';

interface AddFriendButtonProps {
  person: Person;
  entry: AddFriendEntry;
  /** Whether it may be done by now, where more than the other one decides; says so when not. */
  mayAsk?(): Promise<boolean>;
  /** Stands beside the button that matters more. */
  isSecond?: boolean;
}

/** Who asks is accepted. Who has refused, or was a friend before, can be asked again; who still has to answer can't. */
export function AddFriendButton({ person, entry, mayAsk, isSecond }: AddFriendButtonProps) {
  const t = useTexts();
  const [openedAt] = useState(Date.now);
  const isSending = useStore(personAsked, (userID) => userID === person.userID);
  const open = useEngineData(StoreName.FRIEND, 'friendApplicationList').filter(
    (application) =>
      application.userID === person.userID && !isFriendApplicationExpired(application, openedAt),
  );
  const isSent = open.some((application) => !isIncomingFriendApplication(application));
  const received = open.find(isIncomingFriendApplication);
  const accept = useAction(async (application: FriendApplication) => {
    await acceptFriendApplication(myId() ?? '', application);
    await queryClient.invalidateQueries({ queryKey: ['acceptedFriendApplications'] });
  }, 'contacts.acceptFailed');
  const add = async () => {
    if (mayAsk && !(await mayAsk())) return;
    await sendFriendRequest(person, entry);
  };
  if (received) {
    return (
      <Button
        block
        kind={isSecond ? 'tonal' : 'primary'}
        icon="checkmark-outline"
        label={t('contacts.accept')}
        loading={accept.isRunning}
        onPress={() => void accept.run(received)}
      />
    );
  }
  return (
    <Button
      block
      kind={isSecond ? 'tonal' : 'primary'}
      icon={isSent ? 'checkmark-outline' : 'person-add-outline'}
      label={t(isSent ? 'userProfile.addFriendSent' : 'userProfile.addFriend')}
      disabled={isSent}
      loading={isSending}
      onPress={() => void add()}
    />
  );
}
