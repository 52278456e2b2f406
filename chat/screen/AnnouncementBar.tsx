import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { getGroupSettings } from '@/foundation/api/groups';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { keyValue } from '@/platform/storage/keyValue';

const readKey = (userID: string, groupID: string) =>
  `vorna_group_announcement_read:${encodeURIComponent(userID)}:${encodeURIComponent(groupID)}`;

interface News {
  text: string;
  version: string;
}

/** The group's announcement above its messages, until I have opened it. */
export function AnnouncementBar({ groupID }: { groupID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { auth } = useAuth();
  const navigation = useNavigation();
  const [news, setNews] = useState<News | null>(null);
  const accessToken = auth?.accessToken;
  const key = readKey(auth?.im.userId ?? '', groupID);

  useFocusEffect(
    useCallback(() => {
      if (!accessToken) return undefined;
      let isShown = true;
      const load = async () => {
        const { announcement } = await getGroupSettings(accessToken, groupID);
        const version = announcement && (announcement.updatedAt || JSON.stringify(announcement));
        const isRead = version === (await keyValue.getItem(key));
        if (!isShown) return;
        const text = announcement?.content.replace(/\s+/g, ' ').trim();
        setNews(text && version && !isRead ? { text, version } : null);
      };
      load().catch((error: unknown) => console.warn('[group] announcement not read', error));
      return () => {
        isShown = false;
      };
    }, [accessToken, groupID, key]),
  );

  if (!news) return null;
  const open = () => {
    setNews(null);
    keyValue
      .setItem(key, news.version)
      .catch((error: unknown) => console.warn('[group] announcement stays unread', error));
    navigation.navigate('GroupAnnouncementDetail', { groupID });
  };
  return (
    <Tappable
      onPress={open}
      style={[styles.bar, { backgroundColor: v9.brandSoft, borderBottomColor: v9.divider }]}
    >
      <Icon name="megaphone-outline" size={17} color={v9.brandDeep} />
      <Text numberOfLines={1} style={[styles.text, { color: v9.textTitle }]}>
        {t('groupAnnouncement.chatSummary', { summary: news.text })}
      </Text>
      <Text style={[styles.action, { color: v9.brandDeep }]}>
        {t('groupAnnouncement.viewDetail')}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  text: { flex: 1, fontSize: 13 },
  action: { fontSize: 13, fontWeight: '600' },
});
