import { useQuery } from '@tanstack/react-query';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { unblockUser } from '@/foundation/people/blocklist';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { StoreName } from '@/platform/im/constants';
import { userProfilesQuery } from '@/social/profile/userProfilesQuery';
import { ConfirmedEmpty } from './ConfirmedEmpty';
import { PeopleListPage } from './PeopleListPage';
import { UserRowWithAction } from './UserRowWithAction';
import { SwipeToRemove } from './SwipeToRemove';
import { useBusyKeys } from './useBusyKeys';

const removeBlockedUser = (userID: string) =>
  attempt(() => unblockUser(userID), alertFailure('contacts.removeBlockedFailed'));

export function BlockedUserList() {
  const t = useTexts();
  const userIDs = useEngineData(StoreName.FRIEND, 'blacklist');
  const { data: people } = useQuery(userProfilesQuery(userIDs));
  const busy = useBusyKeys();
  return (
    <PeopleListPage
      title={t('contacts.blockedList')}
      rows={userIDs}
      keyOf={(userID) => userID}
      renderRow={(userID) => {
        const remove = () => void busy.run(userID, () => removeBlockedUser(userID));
        return (
          <SwipeToRemove
            key={userID}
            id={`blocked ${userID}`}
            label={t('contacts.remove')}
            isBusy={busy.isBusy(userID)}
            onRemove={remove}
          >
            <UserRowWithAction
              user={people?.get(userID) ?? { userID, name: userID }}
              onPress={() => onShowUserInfo({ userID, addFriendEntry: 'other' })}
            >
              <Button
                kind="small"
                label={t('contacts.unblock')}
                loading={busy.isBusy(userID)}
                onPress={remove}
              />
            </UserRowWithAction>
          </SwipeToRemove>
        );
      }}
      empty={
        <ConfirmedEmpty list="blocked">
          <EmptyState drawing="people" title={t('contacts.emptyBlocked')} />
        </ConfirmedEmpty>
      }
    />
  );
}
