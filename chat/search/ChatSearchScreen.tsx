import { LegendList } from '@legendapp/list/react-native';
import { useNavigation } from '@react-navigation/native';
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { formatConversationListTime } from '@/chat/core/timeFormat';
import { previewOf } from '@/chat/kinds/kindTable';
import { openConversation } from '@/chat/list/conversationActions';
import { getVornaMessageLocateId, pendingLocateMessage } from '@/chat/messages/locateMessage';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import {
  clearUserProfileChatSearchReturn,
  consumeUserProfileForChatSearchReturn,
  onShowUserInfo,
} from '@/foundation/people/profileLayer';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { SearchField } from '@/foundation/ui/SearchField';
import { Tappable } from '@/foundation/ui/Tappable';
import type { IMMessage } from '@/platform/im/models';
import { matchedText } from './matchedText';
import { searchChat } from './searchChat';

/** Short enough for the first hits to follow the hand. */
const TYPING_PAUSE_MS = 150;

/** What was typed, once the hand has stopped for a moment. */
function useSettled(text: string): string {
  const [settled, setSettled] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
}

/** Whoever came from a person's profile finds it again on the way back. */
function useWayBackToProfile(): void {
  const navigation = useNavigation();
  useEffect(
    () =>
      navigation.addListener('beforeRemove', ({ data }) => {
        if (!/^(GO_BACK|POP)$/.test(data.action.type)) return;
        const kept = consumeUserProfileForChatSearchReturn();
        if (kept) runAfterInteractions(() => onShowUserInfo(kept.user));
      }),
    [navigation],
  );
}

/** Finds a word in everything that was ever said in one chat. */
export function ChatSearchScreen({ route }: ScreenProps<'ChatSearch'>) {
  const { conversationID } = route.params;
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const [text, setText] = useState('');
  const word = text.trim();
  const settled = useSettled(word);
  useWayBackToProfile();

  const search = useInfiniteQuery({
    queryKey: ['chatSearch', conversationID, settled],
    queryFn: ({ pageParam }) => searchChat({ conversationID, word: settled, cursor: pageParam }, t),
    initialPageParam: '0',
    getNextPageParam: ({ next }) => next,
    enabled: settled !== '',
    retry: false,
    // Something may have been said since.
    gcTime: 0,
  });
  const found = search.data?.pages.flatMap(({ messages }) => messages) ?? [];
  // What was said meanwhile moves the pages: a hit may stand on two of them.
  const hits = word === '' ? [] : [...new Map(found.map((hit) => [hit.ID, hit])).values()];
  const isSearching = word !== '' && (word !== settled || search.isFetching);

  const nothing = () => {
    if (word === '') {
      return <EmptyState icon="search-outline" title={t('chatSearch.hintKeyword')} />;
    }
    if (isSearching) {
      return (
        <View role="progressbar" style={styles.wait}>
          <ActivityIndicator size="large" color={theme.v9.brand} />
          <Text style={common.subText}>{t('chatSearch.searching')}</Text>
        </View>
      );
    }
    if (search.isError) {
      const again = { label: t('loading.retry'), onPress: () => void search.refetch() };
      return (
        <EmptyState icon="cloud-offline-outline" title={t('chatSearch.failed')} action={again} />
      );
    }
    return <EmptyState icon="search-outline" title={t('chatSearch.noMessages')} />;
  };

  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('chatSearch.title')}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <View style={styles.search}>
        <SearchField
          value={text}
          onChangeText={setText}
          placeholder={t('chatSearch.searchPlaceholder')}
        />
      </View>
      <LegendList
        data={hits}
        extraData={settled}
        keyExtractor={({ ID }) => ID}
        estimatedItemSize={76}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
        onEndReached={() => search.hasNextPage && void search.fetchNextPage()}
        ListEmptyComponent={nothing()}
        renderItem={({ item }) => (
          <Hit message={item} word={settled} onPress={() => showInChat(conversationID, item)} />
        )}
      />
    </View>
  );
}

/** Opens the chat on this message. */
function showInChat(conversationID: string, message: IMMessage): void {
  const messageID = getVornaMessageLocateId(message);
  if (!messageID) return;
  const { time, sequence } = message;
  pendingLocateMessage.set({ conversationID, messageID, time, sequence });
  clearUserProfileChatSearchReturn();
  openConversation(conversationID);
}

interface HitProps {
  message: IMMessage;
  word: string;
  onPress(): void;
}

function Hit({ message, word, onPress }: HitProps) {
  const t = useTexts();
  const locale = useStore(language);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const name = message.nameCard || message.nick || message.from || '—';
  const words = previewOf(message, t) || t('forward.message');
  const [before, match, after] = matchedText(
    'fileName' in message.payload ? message.payload.fileName : words,
    word,
  );
  return (
    <Tappable feedback="highlight" onPress={onPress} style={styles.hit}>
      <SystemImAvatar userId={message.from} uri={message.avatar} name={name} size={40} />
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text numberOfLines={1} style={[common.subText, styles.name]}>
            {name}
          </Text>
          <Text style={common.subText}>
            {formatConversationListTime(message.time * 1000, locale)}
          </Text>
        </View>
        <Text numberOfLines={2} style={common.bodyText}>
          {before}
          <Text style={{ color: theme.v9.brandDeep }}>{match}</Text>
          {after}
        </Text>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: 16, paddingBottom: 12 },
  wait: { alignItems: 'center', gap: 12, paddingVertical: 64 },
  hit: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 12 },
  texts: { flex: 1, gap: 3 },
  head: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  name: { flexShrink: 1 },
});
