import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { onShowUserInfo, type UserProfileTarget } from '@/foundation/people/profileLayer';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { usePersonProfile } from '@/social/profile/personProfile';
import { ContactActions } from './ContactActions';
import { PersonFacts } from './PersonFacts';
import { PersonHead } from './PersonHead';

export type ChatCardTab = 'profile' | 'groups';

interface ChatCardProps {
  target: UserProfileTarget;
  tab: ChatCardTab;
  onChangeTab(tab: ChatCardTab): void;
}

/** The profile card over a chat with this person, or of the owner of a scanned code. */
export function ChatCard({ target, tab, onChangeTab }: ChatCardProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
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
      {target.chatProfileCard && (
        <PillTabs
          tabs={[
            { key: 'profile', label: t('userProfile.profileTab') },
            { key: 'groups', label: t('userProfile.commonGroupsTab') },
          ]}
          active={tab}
          onChange={onChangeTab}
        />
      )}
      {target.chatProfileCard && tab === 'groups' ? (
        <Text style={[common.emptySubtitle, styles.coming]}>
          {t('userProfile.commonGroupsEmpty')}
        </Text>
      ) : (
        <PersonFacts person={person} />
      )}
      <ContactActions person={person} target={target} />
    </>
  );
}

const styles = StyleSheet.create({ coming: { paddingVertical: 24 } });
