import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { callNameOf } from '@/foundation/ui/people/namesShown';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Tappable } from '@/foundation/ui/Tappable';
import type { Group } from '@/platform/im/models/groups';
import { myGroupPermissions } from '@/social/groups/groupPermissions';
import { getGroupMemberDisplayName, useGroupMembers } from '@/social/groups/members/groupMembers';

const SHOWN = 5;

/** The first members of the group, the way to all of them, and a button to invite others. */
export function MembersCard({ group }: { group: Group }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const navigation = useNavigation();
  const { groupID, memberCount } = group;
  const { members } = useGroupMembers(groupID);
  const openMembers = () => navigation.navigate('GroupMembers', { groupID });
  const title = t('groupSetting.memberCount', { count: memberCount });
  return (
    <ListGroup>
      <Tappable aria-label={title} onPress={openMembers} style={styles.faces}>
        {Array.from({ length: Math.min(SHOWN, memberCount) }, (_, at) => {
          const member = members[at];
          const name = member ? getGroupMemberDisplayName(member) : '';
          return (
            <View key={at} style={styles.face}>
              <SystemImAvatar
                userId={member?.userID}
                uri={member?.avatar}
                name={name || '·'}
                size={46}
              />
              <Text numberOfLines={1} style={[common.subText, styles.name]}>
                {callNameOf(name)}
              </Text>
            </View>
          );
        })}
      </Tappable>
      <ListRow
        icon="people-outline"
        title={t('groupSetting.searchMembers')}
        value={title}
        chevron
        onPress={openMembers}
      />
      {myGroupPermissions(group).canInviteToGroup && (
        <ListRow
          icon="person-add-outline"
          title={t('groupSetting.inviteMembers')}
          chevron
          onPress={() => navigation.navigate('InviteToGroup', { groupID })}
        />
      )}
    </ListGroup>
  );
}

const styles = StyleSheet.create({
  faces: { flexDirection: 'row', paddingHorizontal: 8, paddingTop: 14, paddingBottom: 10 },
  face: { width: `${100 / SHOWN}%`, alignItems: 'center', gap: 4, paddingHorizontal: 4 },
  name: { maxWidth: '100%', ...typography.caption },
});
