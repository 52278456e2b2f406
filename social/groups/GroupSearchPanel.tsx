import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Avatar } from '@/foundation/ui/people/Avatar';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { ListGroup } from '@/foundation/ui/ListRow';
import { SearchField } from '@/foundation/ui/SearchField';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { foundGroupsQuery, type FoundGroup } from '@/foundation/api/foundGroups';
import { JoinButton } from './joining/JoinButton';

interface GroupSearchPanelProps {
  /** Searched for when the panel opens. */
  initialKeyword?: string;
  onAfterJoin?(): void;
}

/** Finds groups by name or id and joins them. */
export function GroupSearchPanel({ initialKeyword = '', onAfterJoin }: GroupSearchPanelProps) {
  const t = useTexts();
  const [keyword, setKeyword] = useState(initialKeyword);
  const [asked, setAsked] = useState(initialKeyword.trim());
  const found = useQuery({ ...foundGroupsQuery(asked), enabled: asked !== '' });

  const search = () => {
    const wanted = keyword.trim();
    if (!wanted) return showToast({ type: 'info', text1: t('searchJoinGroup.enterKeyword') });
    if (wanted === asked) void found.refetch();
    else setAsked(wanted);
  };
  const edit = (text: string) => {
    setKeyword(text);
    if (!text) setAsked('');
  };
  return (
    <View style={styles.panel}>
      <SearchField
        value={keyword}
        onChangeText={edit}
        onSearch={search}
        placeholder={t('searchJoinGroup.keywordPlaceholder')}
      />
      {asked === '' ? (
        <EmptyState drawing="search" title={t('searchJoinGroup.begin')} />
      ) : (
        <Loaded
          query={found}
          failed="searchJoinGroup.searchFailed"
          empty={<EmptyState icon="search-outline" title={t('searchJoinGroup.noResults')} />}
        >
          {(groups) => (
            <ListGroup style={styles.list}>
              <FlatList
                data={groups}
                keyExtractor={({ id }) => id}
                keyboardShouldPersistTaps="handled"
                renderItem={({ item }) => <FoundGroupRow group={item} onJoined={onAfterJoin} />}
              />
            </ListGroup>
          )}
        </Loaded>
      )}
    </View>
  );
}

function FoundGroupRow({ group, onJoined }: { group: FoundGroup; onJoined?(): void }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { id, name, avatar, memberCount } = group;
  const count = memberCount !== null && t('searchJoinGroup.memberCount', { count: memberCount });
  return (
    <View style={[common.row, styles.row]}>
      <Avatar uri={avatar} size={44} radius={14} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={common.rowTitleMedium}>
          {name}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {[count, `ID: ${id}`].filter(Boolean).join(' · ')}
        </Text>
      </View>
      <JoinButton isSmall group={group} onJoined={onJoined} />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1, gap: 12 },
  list: { flexShrink: 1 },
  // The group gives the ground.
  row: { backgroundColor: 'transparent' },
  texts: { flex: 1, gap: 2 },
});
