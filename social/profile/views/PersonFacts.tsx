import { useTexts } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { closeUserProfile } from '@/foundation/people/profileLayer';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { genderText, type PersonProfile } from '@/social/profile/personProfile';

/** The person's own details, such as region and description. */
export function PersonFacts({ person }: { person: PersonProfile }) {
  const t = useTexts();
  const { userID, vornaId, region, gender, about } = person;
  const genderKey = genderText(gender);
  const openPosts = () => {
    closeUserProfile();
    navigationRef.navigate('DiscoverProfile', { id: userID, name: person.name });
  };
  return (
    <ListGroup>
      <ListRow
        title={t('userProfile.vornaId')}
        value={vornaId ?? '-'}
        onPress={vornaId ? () => void copyText(vornaId, t('common.copied')) : undefined}
      />
      <ListRow title={t('userProfile.region')} value={region ?? '-'} />
      <ListRow title={t('userProfile.gender')} value={genderKey ? t(genderKey) : '-'} />
      {about ? (
        <ListRow title={t('userProfile.signature')} subtitle={about} />
      ) : (
        <ListRow title={t('userProfile.signature')} value="-" />
      )}
      {/* Without an id, posts can't be opened. */}
      {userID !== '' && <ListRow chevron title={t('tabs.discover')} onPress={openPosts} />}
    </ListGroup>
  );
}
