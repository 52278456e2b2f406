import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import {
  closeUserProfile,
  onShowUserInfo,
  type UserProfileTarget,
} from '@/foundation/people/profileLayer';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { Tappable } from '@/foundation/ui/Tappable';
import { usePersonProfile } from '@/social/profile/personProfile';
import { ContactActions } from './ContactActions';
import { PersonFacts } from './PersonFacts';
import { PersonHead } from './PersonHead';
import { RemarkPrompt } from './RemarkPrompt';

/** The full-screen profile of a person from the contacts or a search. */
export function ContactPage({ target }: { target: UserProfileTarget }) {
  const t = useTexts();
  const person = usePersonProfile(target);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const [isNaming, setNaming] = useState(false);
  return (
    <View style={common.page}>
      <ScreenHeader
        title=""
        onBack={closeUserProfile}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
        right={
          person.isFriend && (
            <View style={styles.tools}>
              <Tappable
                aria-label={t('chatMore.remark')}
                onPress={() => setNaming(true)}
                style={styles.tool}
              >
                <Icon name="create-outline" color={theme.v9.textTitle} />
              </Tappable>
              <Tappable
                aria-label={t('userProfile.more')}
                onPress={() => onShowUserInfo({ ...target, openContactSettings: true })}
                style={styles.tool}
              >
                <Icon name="ellipsis-horizontal" color={theme.v9.textTitle} />
              </Tappable>
            </View>
          )
        }
      />
      <RemarkPrompt person={person} visible={isNaming} onClose={() => setNaming(false)} />
      {person.isNobody ? (
        <EmptyState icon="person-outline" title={t('userProfile.accountNotFound')} />
      ) : (
        <ScrollView contentContainerStyle={[common.body, { paddingBottom: bottom + 24 }]}>
          <View style={common.card}>
            <PersonHead person={person} />
          </View>
          <PersonFacts person={person} />
          <ContactActions person={person} target={target} />
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tools: { flexDirection: 'row' },
  tool: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
