import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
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
  const hasTabs = target.chatProfileCard && !target.scanPreview;
  // The sheet keeps its height, so that the tabs stay under the finger.
  const [factsHeight, setFactsHeight] = useState(0);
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
      {hasTabs && (
        <PillTabs
          tabs={[
            { key: 'profile', label: t('userProfile.profileTab') },
            { key: 'groups', label: t('userProfile.commonGroupsTab') },
          ]}
          active={tab}
          onChange={onChangeTab}
        />
      )}
      {hasTabs && tab === 'groups' ? (
        <View style={{ minHeight: factsHeight }}>
          <Text style={[common.emptySubtitle, styles.coming]}>
            {t('userProfile.commonGroupsEmpty')}
          </Text>
        </View>
      ) : (
        <View onLayout={({ nativeEvent }) => setFactsHeight(nativeEvent.layout.height)}>
          <PersonFacts person={person} />
        </View>
      )}
      <ContactActions person={person} target={target} />
    </>
  );
}

const styles = StyleSheet.create({ coming: { paddingVertical: 24 } });
