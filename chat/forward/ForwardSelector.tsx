import { LegendList } from '@legendapp/list/react-native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets, useModalSafeAreaTop } from '@/foundation/ui/page/safeArea';
import { SearchField } from '@/foundation/ui/SearchField';
import { Tappable } from '@/foundation/ui/Tappable';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { StoreName, TYPES } from '@/platform/im/constants';
import type { ChatConversation } from '@/platform/im/models/conversations';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { peerOf } from '@/platform/im/conversationIds';
import { ForwardSheet } from './ForwardSheet';
import { forwarding } from './forwarding';

const ROW_HEIGHT = 62;
const closeForwardSelector = () => forwarding.set([]);

/** Asks where messages go, over the whole chat. Mounted once in it. */
export function ForwardSelector() {
  const messages = useStore(forwarding);
  return (
    <AppModal visible={messages.length > 0} onRequestClose={closeForwardSelector}>
      {messages.length > 0 && <Selector messages={messages} />}
    </AppModal>
  );
}

function Selector({ messages }: { messages: readonly ChatMessage[] }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const top = useModalSafeAreaTop();
  const { bottom } = useAppSafeAreaInsets();
  const conversations = useEngineData(StoreName.CONV, 'conversationList');
  const [search, setSearch] = useState('');
  const [takesSeveral, setTakesSeveral] = useState(false);
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const [isAsking, setAsking] = useState(false);
  const shown = filterConversations(conversations, search);

  const choose = ({ conversationID }: ChatConversation) => {
    if (!takesSeveral) {
      setChosen(new Set([conversationID]));
      setAsking(true);
      return;
    }
    const next = new Set(chosen);
    if (!next.delete(conversationID)) next.add(conversationID);
    setChosen(next);
  };
  const hasNobody = takesSeveral && chosen.size === 0;

  return (
    <View style={[common.page, { paddingTop: top }]}>
      <View style={styles.header}>
        <Tappable
          aria-label={t('forward.close')}
          onPress={closeForwardSelector}
          style={styles.close}
        >
          <Icon name="close" color={theme.colors.textPrimary} />
        </Tappable>
        <Text role="heading" style={common.headerTitle}>
          {t('forward.title')}
        </Text>
        <Tappable
          disabled={hasNobody}
          onPress={() => (takesSeveral ? setAsking(true) : setTakesSeveral(true))}
          style={[styles.action, hasNobody && common.btnDisabled]}
        >
          <Text numberOfLines={1} style={[common.headerAction, { color: theme.v9.brandDeep }]}>
            {t(takesSeveral ? 'forward.confirm' : 'forward.several')}
          </Text>
        </Tappable>
      </View>
      <View style={styles.search}>
        <SearchField value={search} onChangeText={setSearch} placeholder={t('forward.search')} />
      </View>
      <LegendList
        data={shown}
        extraData={takesSeveral ? chosen : undefined}
        keyExtractor={({ conversationID }) => conversationID}
        estimatedItemSize={ROW_HEIGHT}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
        ListHeaderComponent={
          <View style={styles.heading}>
            <Text style={common.subText}>{t('forward.recent')}</Text>
          </View>
        }
        ListEmptyComponent={<EmptyState icon="chatbubbles-outline" title={t('forward.noRecent')} />}
        renderItem={({ item }) => (
          <UserRow
            user={{
              userID: item.type === TYPES.CONV_C2C ? peerOf(item.conversationID) : '',
              name: item.getShowName() || item.conversationID,
              avatar: item.getAvatar(),
            }}
            isChecked={takesSeveral ? chosen.has(item.conversationID) : undefined}
            onPress={() => choose(item)}
          />
        )}
      />
      <ForwardSheet
        visible={isAsking}
        messages={messages}
        // In the order of the list, not of the selection.
        targets={conversations.filter(({ conversationID }) => chosen.has(conversationID))}
        onLeftOver={(left) => setChosen(new Set(left.map(({ conversationID }) => conversationID)))}
        onClose={() => setAsking(false)}
        onSent={closeForwardSelector}
      />
    </View>
  );
}

function filterConversations(conversations: readonly ChatConversation[], search: string) {
  const words = search.trim().toLowerCase();
  const open = conversations.filter(({ ending }) => !ending);
  if (!words) return open;
  return open.filter((conversation) =>
    [conversation.getShowName(), conversation.conversationID].some((text) =>
      text.toLowerCase().includes(words),
    ),
  );
}

const styles = StyleSheet.create({
  header: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 4,
  },
  close: {
    flex: 1,
    height: 44,
    paddingLeft: 10,
    alignItems: 'flex-start',
    justifyContent: 'center',
  },
  action: {
    flex: 1,
    minHeight: 44,
    paddingRight: 12,
    alignItems: 'flex-end',
    justifyContent: 'center',
  },
  search: { paddingHorizontal: 16, paddingBottom: 8 },
  heading: { paddingHorizontal: 16, paddingVertical: 8 },
});
