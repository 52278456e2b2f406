import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { navigateToChatSearchThenDismissModal } from '@/chat/core/chatNavigation';
import { useIsWaiting } from '@/foundation/chat/waitingRows';
import { useTexts } from '@/foundation/i18n/texts';
import {
  closeUserProfile,
  onShowUserInfo,
  stashUserProfileForChatSearchReturn,
  type UserProfileTarget,
} from '@/foundation/people/profileLayer';
import { hostHook } from '@/foundation/navigation/hostHooks';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { TYPES } from '@/platform/im/constants';
import { handleDeleteFriend, deleteFriendRow } from '@/social/profile/contactActions';
import { usePersonProfile } from '@/social/profile/personProfile';
import { confirmBlockPeer, blockingRow, unblockPeer } from '@/social/profile/blocking';
import { ReportSheet } from '@/social/profile/sidePanel/ReportSheet';
import { PersonHead } from './PersonHead';
import { RemarkPrompt } from './RemarkPrompt';

/** The settings for a contact, such as their remark, blocking and reporting. */
export function ContactSettings({ target }: { target: UserProfileTarget }) {
  const t = useTexts();
  const person = usePersonProfile(target);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const [isNaming, setNaming] = useState(false);
  const [isReporting, setReporting] = useState(false);
  const { userID, isBlocked, isFriend, remark } = person;

  const isBlocking = useIsWaiting(blockingRow(userID));
  const isUnfriending = useIsWaiting(deleteFriendRow(userID));

  const showPerson = () =>
    onShowUserInfo({
      ...target,
      openContactSettings: false,
      contactSettingsAsRoot: false,
      returnToChatCard: false,
      chatProfileCard: target.returnToChatCard === true,
    });
  const goBack = target.contactSettingsAsRoot ? closeUserProfile : showPerson;
  const showCard = () =>
    onShowUserInfo({
      ...target,
      chatProfileCard: true,
      openContactSettings: false,
      contactSettingsAsRoot: false,
    });
  const openChatHistorySearch = () => {
    const restoreUnderChat = hostHook('__onChatSearch') !== undefined;
    stashUserProfileForChatSearchReturn({ ...target, userID }, { restoreUnderChat });
    navigateToChatSearchThenDismissModal(TYPES.CONV_C2C + userID, closeUserProfile);
  };
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('chatMore.panelTitle')}
        onBack={goBack}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <ScrollView contentContainerStyle={[common.body, { paddingBottom: bottom + 24 }]}>
        <View style={common.card}>
          <PersonHead person={person} onPress={showCard} />
        </View>
        <ListGroup>
          {isFriend && (
            <ListRow
              icon="create-outline"
              title={t('chatMore.remark')}
              value={remark || t('chatMore.remarkPlaceholder')}
              chevron
              onPress={() => setNaming(true)}
            />
          )}
          <ListRow
            icon="search-outline"
            title={t('chatMore.searchHistory')}
            chevron
            onPress={openChatHistorySearch}
          />
        </ListGroup>
        <ListGroup>
          <ListRow
            icon="ban-outline"
            title={t(isBlocked ? 'chatMore.unblockFriend' : 'chatMore.blockFriend')}
            isWaiting={isBlocking}
            onPress={() => (isBlocked ? void unblockPeer(person) : confirmBlockPeer(person))}
          />
          <ListRow
            icon="flag-outline"
            title={t('chatMore.reportUser')}
            onPress={() => setReporting(true)}
          />
        </ListGroup>
        <Text style={common.cardHint}>{t('chatMore.blockNote')}</Text>
        {isFriend && (
          <ListGroup>
            <ListRow
              icon="person-remove-outline"
              destructive
              title={t('userProfile.deleteFriend')}
              isWaiting={isUnfriending}
              onPress={() => handleDeleteFriend(person, showPerson)}
            />
          </ListGroup>
        )}
      </ScrollView>
      <RemarkPrompt person={person} visible={isNaming} onClose={() => setNaming(false)} />
      <ReportSheet visible={isReporting} person={person} onClose={() => setReporting(false)} />
    </View>
  );
}
