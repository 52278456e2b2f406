import { useQuery } from '@tanstack/react-query';
import { useEngineData } from '@/chat/core/engineData';
import { errorText } from '@/foundation/errors/errorText';
import { useTexts } from '@/foundation/i18n/texts';
import { unblockUser } from '@/foundation/people/blocklist';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { StoreName } from '@/platform/im/constants';
import { TUIUserService } from '@/platform/im/engine';
import { personOf } from '@/social/newChat/useUserSearch';
import { PeoplePage } from './PeoplePage';
import { PersonAndAction } from './PersonAndAction';
import { SwipeToRemove } from './SwipeToRemove';
import { useBusyKeys } from './useBusyKeys';

/** The chat service names this many people at a time. */
const MOST_AT_ONCE = 100;

async function readProfiles(userIDs: readonly string[]) {
  const pages: Promise<Awaited<ReturnType<typeof TUIUserService.getUserProfile>>>[] = [];
  for (let at = 0; at < userIDs.length; at += MOST_AT_ONCE) {
    pages.push(TUIUserService.getUserProfile({ userIDList: userIDs.slice(at, at + MOST_AT_ONCE) }));
  }
  const people = (await Promise.all(pages)).flatMap(({ data }) => data.map(personOf));
  return new Map(people.map((person) => [person.userID, person]));
}

async function unblock(userID: string) {
  try {
    await unblockUser(userID);
  } catch (error) {
    showThemedAlert({ message: errorText(error, 'contacts.removeBlockedFailed') });
  }
}

export function BlockedPeople() {
  const t = useTexts();
  const userIDs = useEngineData(StoreName.FRIEND, 'blacklist');
  const { data: people } = useQuery({
    queryKey: ['im', 'profiles', userIDs],
    queryFn: () => readProfiles(userIDs),
    placeholderData: (before) => before,
  });
  const busy = useBusyKeys();
  return (
    <PeoplePage
      title={t('contacts.blockedList')}
      rows={userIDs}
      keyOf={(userID) => userID}
      renderRow={(userID) => {
        const remove = () => void busy.run(userID, () => unblock(userID));
        return (
          <SwipeToRemove
            id={`blocked ${userID}`}
            label={t('contacts.remove')}
            isBusy={busy.isBusy(userID)}
            onRemove={remove}
          >
            <PersonAndAction
              user={people?.get(userID) ?? { userID, name: userID }}
              onPress={() => onShowUserInfo({ userID, addFriendEntry: 'other' })}
            >
              <Button
                kind="small"
                label={t('contacts.unblock')}
                loading={busy.isBusy(userID)}
                onPress={remove}
              />
            </PersonAndAction>
          </SwipeToRemove>
        );
      }}
      empty={<EmptyState icon="happy-outline" title={t('contacts.empty')} />}
    />
  );
}
