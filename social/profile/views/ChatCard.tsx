import { useTexts } from '@/foundation/i18n/texts';
import { onShowUserInfo, type UserProfileTarget } from '@/foundation/people/profileLayer';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { usePersonProfile } from '@/social/profile/personProfile';
import { ContactActions } from './ContactActions';
import { PersonFacts } from './PersonFacts';
import { PersonHead } from './PersonHead';

/** The profile card over a chat with this person. */
export function ChatCard({ target }: { target: UserProfileTarget }) {
  const t = useTexts();
  const person = usePersonProfile(target);
  if (person.isNobody) {
    return <EmptyState icon="person-outline" title={t('userProfile.accountNotFound')} />;
  }
  return (
    <>
      <PersonHead
        person={person}
        onPress={() =>
          onShowUserInfo({
            ...target,
            chatProfileCard: false,
            returnToChatCard: true,
            openContactSettings: true,
            contactSettingsAsRoot: false,
          })
        }
      />
      <PersonFacts person={person} />
      <ContactActions person={person} target={target} />
    </>
  );
}
