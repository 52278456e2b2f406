import { useNavigation, type StaticScreenProps } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useEngineData } from '@/chat/core/engineData';
import { markGroupAnnouncementRead } from '@/chat/core/groupAnnouncements';
import {
  getGroupSettings,
  updateGroupSettings,
  type GroupAnnouncement,
} from '@/foundation/api/groups';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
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
export function GroupAnnouncementDetailScreen({ route }: StaticScreenProps<{ groupID: string }>) {
  const { groupID } = route.params;
  const t = useTexts();
  const { auth } = useAuth();
  const accessToken = auth?.accessToken ?? '';
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  const canEdit = group?.groupID === groupID && isGroupOwnerOrAdmin(group.selfInfo?.role);
  const userID = auth?.im.userId ?? '';
  const [announcement, setAnnouncement] = useState<GroupAnnouncement | null>();
  const [hasFailed, setFailed] = useState(false);
  const [isEditing, setEditing] = useState(false);

  const [attempt, setAttempt] = useState(0);

  useEffect(() => {
    let isShown = true;
    getGroupSettings(accessToken, groupID).then(
      (settings) => isShown && setAnnouncement(settings.announcement),
      (error: unknown) => {
        console.warn('[group] announcement not read', error);
        if (isShown) setFailed(true);
      },
    );
    return () => {
      isShown = false;
    };
  }, [accessToken, groupID, attempt]);
  useEffect(() => {
    if (announcement) markGroupAnnouncementRead(userID, groupID, announcement);
  }, [announcement, groupID, userID]);

  const retry = () => {
    setFailed(false);
    setAttempt((count) => count + 1);
  };
  const save = (content: string) =>
    changeGroup(async () => {
      const patch = { announcement: { content, mentionAll: false } };
      setAnnouncement((await updateGroupSettings(accessToken, groupID, patch)).announcement);
    }, 'groupSetting.announcementFailed');
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('groupAnnouncement.title')}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      {announcement === undefined && !hasFailed && <LoadingState />}
      {announcement === undefined && hasFailed && (
        <EmptyState
          icon="cloud-offline-outline"
          title={t('loading.pageError')}
          action={{ label: t('loading.retry'), onPress: retry }}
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
