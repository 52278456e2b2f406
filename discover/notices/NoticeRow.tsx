import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { nameOr, relativeTime } from '@/discover/posts/postWords';
import { reasonOr } from '@/discover/posts/tellFailure';
import { refreshDiscoverUnreadCount } from '@/discover/unreadCount';
import {
  markNotificationsRead,
  type InteractionNotification,
} from '@/foundation/api/social/notifications';
import { t as say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { followOrUnfollow } from '@/foundation/people/follow';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { changeNotices } from './noticesQuery';

const DEEDS: Partial<Record<string, PlainTextKey>> = {
  follow: 'discover.didFollow',
  like: 'discover.didLike',
  reply: 'discover.didReply',
};

/** At once on the page; whatever the service says, the user has seen it. */
async function markRead({ id }: InteractionNotification): Promise<void> {
  const mark = (read: boolean) =>
    changeNotices((notice) => (notice.id === id ? { ...notice, read } : notice));
  mark(true);
  try {
    await markNotificationsRead({ ids: [id] });
    refreshDiscoverUnreadCount();
  } catch {
    mark(false);
  }
}

export function NoticeRow({ notice }: { notice: InteractionNotification }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const { type, actor, postId, bodySnippet, read, following, createdAt } = notice;
  const followBack = useAction(followOrUnfollow, 'discover.followBackFailed', (error) =>
    showToast({
      type: 'error',
      text1: say('discover.followBackFailed'),
      text2: reasonOr('discover.followBackFailed', error),
    }),
  );
  const name = nameOr(actor.name, actor.userId);
  const deed = DEEDS[type];
  const open = () => {
    if (!read) void markRead(notice);
    if (type === 'follow') {
      const { userId, profileImage } = actor;
      navigation.navigate('DiscoverProfile', { id: userId, name, profileImage });
    } else if (postId) navigation.navigate('PostDetail', { id: postId });
  };
  return (
    <Tappable
      feedback="highlight"
      onPress={open}
      style={[
        styles.row,
        common.rowDivider,
        { backgroundColor: read ? theme.v9.bgCard : theme.v9.pinRow },
      ]}
    >
      <SystemImAvatar uri={actor.profileImage ?? undefined} name={name} size={48} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={common.rowTitleMedium}>
          {name}
        </Text>
        <Text numberOfLines={2} style={common.rowValue}>
          {[deed && t(deed), bodySnippet].filter(Boolean).join('：')}
        </Text>
        <Text style={common.subText}>{relativeTime(createdAt, t)}</Text>
      </View>
      {type === 'follow' && !following && (
        <Button
          kind="small"
          label={t('discover.followBack')}
          loading={followBack.isRunning}
          onPress={() => void followBack.run(actor.userId, false)}
        />
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 88,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  words: { flex: 1, gap: 2 },
});
