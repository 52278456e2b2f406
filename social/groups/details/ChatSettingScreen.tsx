import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { View } from 'react-native';
import { lookAtSendBlock } from '@/chat/sending/sendBlock';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService, TUIStore } from '@/platform/im/engine';
import { GroupDetails } from './GroupDetails';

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

/** The page behind a group's "…". */
export function ChatSettingScreen() {
  const navigation = useNavigation();
  const common = commonStylesFor(useAppTheme().theme);
  useFocusEffect(
    useCallback(() => {
      refreshGroup();
      void lookAtSendBlock();
    }, []),
  );
  return (
    <View style={common.page}>
      <GroupDetails navigateBack={() => navigation.goBack()} />
    </View>
  );
}
