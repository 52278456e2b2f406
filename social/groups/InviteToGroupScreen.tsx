import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useEngineData } from '@/chat/core/engineData';
import { PeopleList, UserSearch } from '@/social/newChat/PeopleList';
import { personOf, toggledUser, useUserSearch } from '@/social/newChat/useUserSearch';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ScreenHeader } from '@/foundation/ui/ScreenHeader';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import { showToast } from '@/foundation/ui/toasts';
import type { Person } from '@/foundation/ui/UserRow';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import { changeGroup } from './groupActions';

/** Brings friends into the group. */
export function InviteToGroupScreen({ route }: ScreenProps<'InviteToGroup'>) {
  const { groupID } = route.params;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const navigation = useNavigation();
  const members = useEngineData(StoreName.GRP, 'currentGroupMemberList');
  const friends = useEngineData(StoreName.FRIEND, 'friendList');
  const isIn = new Set(members.map(({ userID }) => userID));
  const search = useUserSearch(
    friends.map(({ profile }) => personOf(profile)).filter(({ userID }) => !isIn.has(userID)),
  );
  const [selected, setSelected] = useState<readonly Person[]>([]);
  const [isBusy, setBusy] = useState(false);

  const toggle = (user: Person) => setSelected((chosen) => toggledUser(chosen, user));
  const invite = async () => {
    setBusy(true);
    const userIDList = selected.map(({ userID }) => userID);
    const isDone = await changeGroup(async () => {
      const { data } = await TUIGroupService.addGroupMember({ groupID, userIDList });
      const [refused] = selected.filter(({ userID }) => data.failureUserIDList.includes(userID));
      if (!refused) return;
      const text1 = t('privacy.peerRefusesGroupInvite', { name: refused.name });
      showToast({ type: 'info', text1 });
    });
    setBusy(false);
    if (isDone) navigation.goBack();
  };
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('groupSetting.inviteMembers')}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <View style={[common.body, styles.fill, { paddingBottom: bottom + 12 }]}>
        <UserSearch search={search} />
        <View style={styles.fill}>
          <PeopleList search={search} selected={selected} onPress={toggle} />
        </View>
        <Button
          label={t('groupSetting.inviteMembers')}
          disabled={selected.length === 0}
          loading={isBusy}
          onPress={() => void invite()}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
