import { useQuery } from '@tanstack/react-query';
import { Text } from 'react-native';
import { groupSettingsQuery } from '@/foundation/api/groups';
import { errorText } from '@/foundation/errors/errorText';
import { useTexts } from '@/foundation/i18n/texts';
import type { UserProfileTarget } from '@/foundation/people/profileLayer';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { EmptyState, LoadingState } from '@/foundation/ui/EmptyState';
import { isGroupOwnerOrAdmin } from '@/social/groups/groupPermissions';
import { sendMessageTo } from '../contactActions';
import { usePerson } from '../person';
import { AddFriendButton } from './AddFriendButton';
import { PersonFacts } from './PersonFacts';
import { PersonHead } from './PersonHead';

/** Somebody met in a group: its rules say what can be seen of them, and whether they can be written to. */
export function MemberCard({ target, groupID }: { target: UserProfileTarget; groupID: string }) {
  const t = useTexts();
  const person = usePerson(target);
  const common = commonStylesFor(useAppTheme().theme);
  const rules = useQuery({ ...groupSettingsQuery(groupID), staleTime: 0 });
  const isExempt =
    person.isFriend ||
    isGroupOwnerOrAdmin(target.myRoleInGroup) ||
    isGroupOwnerOrAdmin(target.memberRoleInGroup);
  const canSee = isExempt || rules.data?.allowViewMemberProfile === true;
  const canContact = isExempt || rules.data?.allowMemberContact === true;

  if (!isExempt && rules.isPending) {
    return (
      <>
        <PersonHead person={{ ...person, vornaId: undefined, userID: '' }} />
        <LoadingState />
      </>
    );
  }
  if (!isExempt && rules.isError) {
    return (
      <EmptyState
        icon="cloud-offline-outline"
        title={errorText(rules.error, 'loading.pageError')}
        action={{ label: t('loading.retry'), onPress: () => void rules.refetch() }}
      />
    );
  }
  return (
    <>
      <PersonHead person={canSee ? person : { ...person, vornaId: undefined, userID: '' }} />
      {canSee ? (
        <PersonFacts person={person} />
      ) : (
        <Text style={common.subText}>{t('groupSetting.memberProfileDisabled')}</Text>
      )}
      {canContact ? (
        <>
          <Button
            block
            icon="chatbubble-outline"
            label={t('userProfile.privateMessage')}
            onPress={() => void sendMessageTo(person)}
          />
          {!person.isFriend && <AddFriendButton person={person} entry="group" />}
        </>
      ) : (
        <Text style={common.subText}>{t('groupSetting.memberContactDisabled')}</Text>
      )}
    </>
  );
}
