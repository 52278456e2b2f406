/*
 * Shows a group's unread announcement as a one-line bar that leads to its page, and nothing if
 * there is none. While mounted it also watches the open chat's messages: a new announcement card
 * makes the cached group settings stale, so that they are fetched again.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import { isGroupAnnouncementCard, useUnreadAnnouncement } from '@/chat/notices/groupAnnouncements';
import { groupSettingsQuery } from '@/foundation/api/groups';
import { queryClient } from '@/foundation/query/queryClient';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';

/** Looks again whenever the open chat gets a card about a changed announcement. */
function followAnnouncements(groupID: string): () => void {
  // The ID of the last message seen. It stays undefined until a list with messages arrives, and
  // that first list counts as no news, because it may hold old cards.
  let newest: string | undefined;
  return TUIStore.watch(StoreName.CHAT, {
    messageList(messages) {
      // With messages a, b, c and newest b, known is 1 and slice(2) leaves c. Older messages added
      // in front change nothing, as newest is still the last. If newest is gone, known is -1 and
      // the whole list counts as new.
      const known = messages.findLastIndex(({ ID }) => ID === newest);
      // After a pause of the connection several messages come at once.
      const news = newest === undefined ? [] : messages.slice(known + 1);
      // An empty list keeps the former ID, so the next one is still compared with it.
      newest = messages.at(-1)?.ID ?? newest;
      if (!news.some(isGroupAnnouncementCard)) return;
      void queryClient.invalidateQueries({ queryKey: groupSettingsQuery(groupID).queryKey });
    },
  });
}

/** The group's announcement above its messages, until the user has opened it. */
export function AnnouncementBar({ groupID }: { groupID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { auth } = useAuth();
  const navigation = useNavigation();
  // Line breaks and runs of spaces become one space, since the bar has a single line. A text of
  // nothing but spaces ends up empty and hides the bar.
  const summary = useUnreadAnnouncement(groupID, auth?.im.userId ?? '')
    ?.replace(/\s+/g, ' ')
    .trim();
  // Another group ends the old watch and starts one with no message seen.
  useEffect(() => followAnnouncements(groupID), [groupID]);

  // Stands below the hooks, which must run in every drawing, so the watch goes on while no bar is
  // shown.
  if (!summary) return null;
  const open = () => navigation.navigate('GroupAnnouncementDetail', { groupID });
  return (
    <Tappable
      onPress={open}
      style={[styles.bar, { backgroundColor: v9.brandSoft, borderBottomColor: v9.divider }]}
    >
      <Icon name="megaphone-outline" size={17} color={v9.brandDeep} />
      <Text numberOfLines={1} style={[styles.text, { color: v9.textTitle }]}>
        {t('groupAnnouncement.chatSummary', { summary })}
      </Text>
      <Text style={[styles.action, { color: v9.brandDeep }]}>
        {t('groupAnnouncement.viewDetail')}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  text: { flex: 1, fontSize: typography.small.fontSize },
  action: { fontSize: typography.small.fontSize, fontWeight: '600' },
});
