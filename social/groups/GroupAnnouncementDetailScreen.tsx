import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useEngineData } from '@/chat/core/engineData';
import { markGroupAnnouncementRead } from '@/chat/notices/groupAnnouncements';
import { groupSettingsQuery, updateGroupSettings } from '@/foundation/api/groups';
import { useTexts } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { accessToken } from '@/foundation/session/accessToken';
import { useAuth } from '@/foundation/session/AuthProvider';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { EmptyState, LoadingState } from '@/foundation/ui/EmptyState';
import { ScreenHeader } from '@/foundation/ui/ScreenHeader';
import { TextPrompt } from '@/foundation/ui/TextPrompt';
import { StoreName } from '@/platform/im/constants';
import { changeGroup } from './groupActions';
import { isGroupOwnerOrAdmin } from './groupPermissions';

const LONGEST = 1000;

/** What the people who lead the group want everybody to know. */
export function GroupAnnouncementDetailScreen({ route }: ScreenProps<'GroupAnnouncementDetail'>) {
  const { groupID } = route.params;
  const t = useTexts();
  const { auth } = useAuth();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  const canEdit = group?.groupID === groupID && isGroupOwnerOrAdmin(group.selfInfo?.role);
  const userID = auth?.im.userId ?? '';
  const settings = useQuery(groupSettingsQuery(groupID));
  const announcement = settings.data?.announcement;
  const [isEditing, setEditing] = useState(false);

  useEffect(() => {
    if (announcement) markGroupAnnouncementRead(userID, groupID, announcement);
  }, [announcement, groupID, userID]);

  const save = (content: string) =>
    changeGroup(async () => {
      const patch = { announcement: { content, mentionAll: false } };
      const changed = await updateGroupSettings(accessToken(), groupID, patch);
      queryClient.setQueryData(groupSettingsQuery(groupID).queryKey, changed);
    }, 'groupSetting.announcementFailed');
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('groupAnnouncement.title')}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      {settings.isPending && <LoadingState />}
      {settings.isLoadingError && (
        <EmptyState
          icon="cloud-offline-outline"
          title={t('loading.pageError')}
          action={{ label: t('loading.retry'), onPress: () => void settings.refetch() }}
        />
      )}
      {announcement === null && (
        <EmptyState
          icon="megaphone-outline"
          title={t('groupAnnouncement.emptyTitle')}
          action={
            canEdit
              ? { label: t('groupAnnouncement.edit'), onPress: () => setEditing(true) }
              : undefined
          }
        />
      )}
      {announcement && (
        <ScrollView contentContainerStyle={common.body}>
          <View style={[common.card, common.sectionGap]}>
            <Text selectable style={common.bodyText}>
              {announcement.content}
            </Text>
            <Text style={common.subText}>
              {t('groupAnnouncement.publishedAt', {
                time: new Date(announcement.updatedAt).toLocaleString(),
              })}
            </Text>
          </View>
          {canEdit && (
            <Button
              kind="tonal"
              label={t('groupAnnouncement.edit')}
              onPress={() => setEditing(true)}
            />
          )}
        </ScrollView>
      )}
      <TextPrompt
        visible={isEditing}
        title={t('groupAnnouncement.edit')}
        initialText={announcement?.content}
        maxLength={LONGEST}
        multiline
        canBeEmpty
        onSave={save}
        onClose={() => setEditing(false)}
      />
    </View>
  );
}
