import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Avatar } from '@/foundation/ui/people/Avatar';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { GroupSearchPanel } from '@/social/groups/GroupSearchPanel';
import { groupByIdQuery, type FoundGroup } from '@/foundation/api/foundGroups';
import { JoinButton } from './JoinButton';

/** The group behind a scanned code, or a search for any other. */
export function SearchJoinGroupScreen({ route }: ScreenProps<'SearchJoinGroup'>) {
  const { groupId, fromQr } = route.params ?? {};
  const groupID = groupId?.trim() ?? '';
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const leave = () => navigation.goBack();
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('searchJoinGroup.title')}
        onBack={leave}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <View style={[common.body, styles.fill]}>
        {fromQr && groupID ? (
          <ScannedGroup groupID={groupID} onJoined={leave} />
        ) : (
          <GroupSearchPanel initialKeyword={groupID} onAfterJoin={leave} />
        )}
      </View>
    </View>
  );
}

function ScannedGroup({ groupID, onJoined }: { groupID: string; onJoined(): void }) {
  const t = useTexts();
  return (
    <Loaded
      query={useQuery(groupByIdQuery(groupID))}
      failed="searchJoinGroup.searchFailed"
      empty={<EmptyState drawing="people" title={t('searchJoinGroup.noResults')} />}
    >
      {(group) => <GroupCard group={group} onJoined={onJoined} />}
    </Loaded>
  );
}

function GroupCard({ group, onJoined }: { group: FoundGroup; onJoined(): void }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { name, avatar, memberCount } = group;
  return (
    <View style={[common.card, styles.card]}>
      <Avatar uri={avatar} size={80} radius={24} />
      <Text role="heading" numberOfLines={3} style={[common.titleMd, styles.centred]}>
        {name}
      </Text>
      {memberCount !== null && (
        <Text style={[common.subText, styles.count]}>
          {t('searchJoinGroup.memberCount', { count: memberCount })}
        </Text>
      )}
      <JoinButton group={group} onJoined={onJoined} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { alignItems: 'center', gap: 8, paddingVertical: 28, paddingHorizontal: 24 },
  centred: { textAlign: 'center', lineHeight: 26, marginTop: 8 },
  count: { marginBottom: 16 },
});
