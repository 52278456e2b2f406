import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { View } from 'react-native';
import { provideHostHooks, type GroupMemberTarget } from '@/foundation/navigation/hostHooks';
import { getIMChat } from '@/chat/session/imSession';
import { lookAtSendBlock } from '@/chat/sending/sendBlock';
import { checkPeerAllowsIncomingC2CMessage } from '@/chat/sending/sendChecks';
import { openConversation } from '@/chat/list/conversationActions';
import { t } from '@/foundation/i18n/texts';
import { isPageBuilt } from '@/foundation/navigation/builtPages';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIGroupService, TUIStore } from '@/platform/im/engine';
import { GroupDetails } from './GroupDetails';
import { canMemberContactInGroup } from './groupPermissions';

const openGroupID = (): string =>
  TUIStore.getData(StoreName.GRP, 'currentGroupID') ||
  TUIStore.getData(StoreName.CONV, 'currentConversationID').replace(/^GROUP/, '');

function refreshGroup(): void {
  const groupID = openGroupID();
  if (!groupID) return;
  TUIGroupService.switchGroup(groupID).catch((error: unknown) =>
    // What is known already stays on the page.
    console.warn('[group] profile not read again', error),
  );
}

/** The page behind a group's "…", and what its parts can reach through it. */
export function ChatSettingScreen() {
  const navigation = useNavigation();
  const { auth } = useAuth();
  const accessToken = auth?.accessToken;
  const common = commonStylesFor(useAppTheme().theme);

  useFocusEffect(
    useCallback(() => {
      refreshGroup();
      void lookAtSendBlock();
    }, []),
  );

  useEffect(() => {
    const openPrivateChat = async ({ groupID, userID, onAllowed }: GroupMemberTarget) => {
      const members = TUIStore.getData(StoreName.GRP, 'currentGroupMemberList');
      const me = TUIStore.getData(StoreName.GRP, 'currentGroup')?.selfInfo;
      const roles = [me?.role, members.find((member) => member.userID === userID)?.role];
      const refuse = (message: string) => showThemedAlert({ message });
      if (!accessToken) return refuse(t('loading.pageError'));
      try {
        if (!(await canMemberContactInGroup({ accessToken, groupID, userID, roles }))) {
          return refuse(t('groupSetting.memberContactDisabled'));
        }
      } catch (error) {
        console.warn('[group] permissions not read', error);
        return refuse(t('loading.pageError'));
      }
      if (!(await checkPeerAllowsIncomingC2CMessage(getIMChat(), userID))) {
        return refuse(t('privacy.cannotMessagePeer'));
      }
      onAllowed?.();
      openConversation(TYPES.CONV_C2C + userID);
    };
    return provideHostHooks({
      __onGroupSettingInvite: (groupID) => navigation.navigate('InviteToGroup', { groupID }),
      __onGroupSettingOpenAnnouncement: ({ groupID }) =>
        navigation.navigate('GroupAnnouncementDetail', { groupID }),
      __onGroupSettingOpenPrivateChat: openPrivateChat,
      ...(isPageBuilt('ChatSearch') && {
        __onGroupSettingSearchChat: (conversationID) =>
          navigation.navigate('ChatSearch', { conversationID }),
      }),
      ...(isPageBuilt('GroupApplication') && {
        __onGroupSettingApplicationList: (groupID) =>
          navigation.navigate('GroupApplication', { groupID }),
      }),
      ...(isPageBuilt('GroupQRCode') && {
        __onGroupSettingShowQr: (group) => navigation.navigate('GroupQRCode', group),
      }),
    });
  }, [accessToken, navigation]);

  return (
    <View style={common.page}>
      <GroupDetails navigateBack={() => navigation.goBack()} />
    </View>
  );
}
