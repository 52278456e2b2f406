import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { AddFriendEntry } from '@/foundation/people/privacy';
import { Button } from '@/foundation/ui/Button';
import { friendRequests, sendFriendRequest } from '../addFriend';
import type { Person } from '../person';

interface AddFriendButtonProps {
  person: Person;
  entry: AddFriendEntry;
}

export function AddFriendButton({ person, entry }: AddFriendButtonProps) {
  const t = useTexts();
  const state = useStore(friendRequests, (known) => known.get(person.userID));
  return (
    <Button
      block
      icon={state === 'sent' ? 'checkmark-outline' : 'person-add-outline'}
      label={t(state === 'sent' ? 'userProfile.addFriendSent' : 'userProfile.addFriend')}
      disabled={state === 'sent'}
      loading={state === 'sending'}
      onPress={() => void sendFriendRequest(person, entry)}
    />
  );
}
