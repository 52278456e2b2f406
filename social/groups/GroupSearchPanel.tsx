import { queryOptions, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { openConversation } from '@/chat/list/conversationActions';
import { ApiError } from '@/foundation/api/apiError';
import { searchGroups } from '@/foundation/api/groups';
import { asFilledText, asNumber, asRecord } from '@/foundation/api/records';
import { errorText } from '@/foundation/errors/errorText';
import { useTexts } from '@/foundation/i18n/texts';
import { accessToken } from '@/foundation/session/accessToken';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Avatar } from '@/foundation/ui/Avatar';
import { Button } from '@/foundation/ui/Button';
import { GROUP_AVATAR_DEFAULT } from '@/foundation/ui/defaultPictures';
import { EmptyState, LoadingState } from '@/foundation/ui/EmptyState';
import { SearchField } from '@/foundation/ui/SearchField';
import { showToast } from '@/foundation/ui/toasts';
import { TYPES } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';

/** A word that is no group's name is asked for as an id, which the service may find malformed. */
const NOT_FOUND = new Set([400, 404]);

interface FoundGroup {
  id: string;
  name: string;
  avatar: string;
  memberCount: number;
  joinOption: string;
}

/** The service answers with a list of groups, or with the one whose id was asked for. */
function readFoundGroups(result: Record<string, unknown>): FoundGroup[] {
  const { GroupInfo } = result;
  const sent: unknown[] = Array.isArray(GroupInfo) ? GroupInfo : [GroupInfo ?? result];
  return sent.map(asRecord).flatMap((group) => {
    const id = asFilledText(group.GroupId);
    if (!id) return [];
    return {
      id,
      name: asFilledText(group.Name) ?? id,
      avatar: asFilledText(group.FaceUrl) ?? GROUP_AVATAR_DEFAULT,
      memberCount: asNumber(group.MemberCount) ?? 0,
      joinOption: asFilledText(group.ApplyJoinOption) ?? '',
    };
  });
}

const foundGroupsQuery = (keyword: string) =>
  queryOptions({
    queryKey: ['groups', 'search', keyword],
    async queryFn() {
      try {
        return readFoundGroups(await searchGroups(accessToken(), keyword));
      } catch (error) {
        if (error instanceof ApiError && NOT_FOUND.has(error.code)) return [];
        throw error;
      }
    },
  });

/** Tells the user itself when it fails. */
async function joinGroup(groupID: string): Promise<'joined' | 'waiting' | 'failed'> {
  try {
    const { data } = await TUIGroupService.joinGroup({ groupID });
    return data.status === TYPES.JOIN_STATUS_WAIT_APPROVAL ? 'waiting' : 'joined';
  } catch (error) {
    console.warn('[chat] group not joined', error);
    showToast({ type: 'error', text1: errorText(error, 'searchJoinGroup.joinFailed') });
    return 'failed';
  }
}

/** Finds groups by name or id and joins them. */
export function GroupSearchPanel({ onAfterJoin }: { onAfterJoin?(): void }) {
  const t = useTexts();
  const { auth } = useAuth();
  const common = commonStylesFor(useAppTheme().theme);
  const [keyword, setKeyword] = useState('');
  const [asked, setAsked] = useState('');
  const {
    data: groups,
    error,
    isFetching,
    refetch,
  } = useQuery({
    ...foundGroupsQuery(asked),
    enabled: asked !== '',
  });

  const say = (text: string) => showToast({ type: 'info', text1: text });
  const search = () => {
    if (!auth) return say(t('searchJoinGroup.loginRequired'));
    if (!keyword.trim()) return say(t('searchJoinGroup.enterKeyword'));
    setAsked(keyword.trim());
  };
  const edit = (text: string) => {
    setKeyword(text);
    if (!text) setAsked('');
  };
  const join = async ({ id }: FoundGroup) => {
    const outcome = await joinGroup(id);
    if (outcome === 'waiting') return say(t('searchJoinGroup.applySentWaitApproval'));
    if (outcome !== 'joined') return;
    onAfterJoin?.();
    openConversation(TYPES.CONV_GROUP + id);
  };

  return (
    <View style={styles.panel}>
      <SearchField
        value={keyword}
        onChangeText={edit}
        onSubmitEditing={search}
        placeholder={t('searchJoinGroup.keywordPlaceholder')}
      />
      {isFetching && <LoadingState />}
      {!isFetching && error && (
        <EmptyState
          icon="cloud-offline-outline"
          title={errorText(error, 'searchJoinGroup.searchFailed')}
          action={{ label: t('loading.retry'), onPress: () => void refetch() }}
        />
      )}
      {!isFetching && groups?.length === 0 && (
        <View style={common.emptyWrap}>
          <Text style={common.emptySubtitle}>{t('searchJoinGroup.noResults')}</Text>
        </View>
      )}
      {!isFetching && groups && groups.length > 0 && (
        <View style={[common.listGroup, styles.list]}>
          <FlatList
            data={groups}
            keyExtractor={({ id }) => id}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item }) => <FoundGroupRow group={item} onJoin={() => join(item)} />}
          />
        </View>
      )}
    </View>
  );
}

function FoundGroupRow({ group, onJoin }: { group: FoundGroup; onJoin(): Promise<void> }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [isJoining, setJoining] = useState(false);
  const isClosed = group.joinOption === TYPES.JOIN_OPTIONS_DISABLE_APPLY;
  const join = async () => {
    setJoining(true);
    await onJoin();
    setJoining(false);
  };
  return (
    <View style={common.row}>
      <Avatar uri={group.avatar} size={44} radius={14} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={common.rowTitleMedium}>
          {group.name}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {t('searchJoinGroup.memberCount', { count: group.memberCount })}
        </Text>
      </View>
      <Button
        kind="small"
        label={t(isClosed ? 'searchJoinGroup.joinDisabled' : 'searchJoinGroup.join')}
        disabled={isClosed}
        loading={isJoining}
        onPress={() => void join()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1, gap: 12 },
  list: { flexShrink: 1 },
  texts: { flex: 1, gap: 2 },
});
