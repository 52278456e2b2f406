import { LegendList } from '@legendapp/list/react-native';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { getImLoginPromise } from '@/chat/session/imSession';
import { useIsChatReady } from '@/foundation/chat/useIsChatReady';
import { isConversationCreateShow } from './isConversationCreateShow';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { EmptyState, WaitingForChat } from '@/foundation/ui/page/EmptyState';
import { StoreName } from '@/platform/im/constants';
import { compareConversations } from '@/platform/im/engine/conversationModel';
import { AiAssistantEntryRow } from './AiAssistantEntryRow';
import { ConversationListHeader } from './ConversationListHeader';
import { FoundChats } from './FoundChats';
import { ListEnd } from './ListEnd';
import { buildConversationListItems, type ConversationListItem } from './listItems';
import {
  retainConversationList,
  useRetainedBy,
  getRetainedConversationList,
} from './conversationRetention';
import { ROW_HEIGHT } from './rowStyles';
import { dismissConversationSwipeActions } from './swipeRows';
import { SystemConversationPreview } from './SystemConversationPreview';

/** False until the chat login under way has ended, well or not. */
function useLoginSettled(): boolean {
  const [isSettled, setSettled] = useState(() => !getImLoginPromise());
  useEffect(() => {
    let isMounted = true;
    const settle = () => isMounted && setSettled(true);
    void getImLoginPromise()?.then(settle, settle);
    return () => {
      isMounted = false;
    };
  }, []);
  return isSettled;
}

function useOwnerKey(): string {
  const { auth } = useAuth();
  return String(auth?.im.userId || auth?.user.imUserId || auth?.user.id || '');
}

export function ConversationListScreen() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const isSettled = useLoginSettled();
  const isReady = useIsChatReady();
  const hasKept = useRetainedBy(useOwnerKey()).size > 0;
  const [keyword, setKeyword] = useState('');
  useFocusEffect(
    useCallback(() => {
      dismissConversationSwipeActions();
      return dismissConversationSwipeActions;
    }, []),
  );
  return (
    <View style={[styles.fill, { backgroundColor: v9.bgPage }]}>
      <ConversationListHeader
        title={t(isReady ? 'chatList.title' : 'chatList.connecting')}
        keyword={keyword}
        onSearch={setKeyword}
      />
      {isSettled || hasKept ? (
        <ConversationListWithEmpty isReady={isReady} keyword={keyword} />
      ) : (
        <WaitingForChat />
      )}
    </View>
  );
}

/** A tap beside the rows closes an open one; the rows and their actions take their touches themselves. */
const ground = {
  onStartShouldSetResponder: () => true,
  onResponderRelease: dismissConversationSwipeActions,
};

const keyOf = (item: ConversationListItem) => item.key;
const kindOf = (item: ConversationListItem) => item.kind;
const renderItem = ({ item }: { item: ConversationListItem }) =>
  item.kind === 'ai' ? (
    <AiAssistantEntryRow />
  ) : (
    <SystemConversationPreview conversation={item.conversation} />
  );

interface ConversationListWithEmptyProps {
  isReady: boolean;
  keyword: string;
}

function ConversationListWithEmpty({ isReady, keyword }: ConversationListWithEmptyProps) {
  const owner = useOwnerKey();
  const { v9 } = useAppTheme().theme;
  const conversations = useEngineData(StoreName.CONV, 'conversationList');
  const retained = useRetainedBy(owner);
  useEffect(() => retainConversationList(owner, conversations), [owner, conversations]);
  const all = getRetainedConversationList(conversations, retained).sort(compareConversations);
  const items = buildConversationListItems(all);

  // Offline, or after the sign-out, it isn't known whether there are conversations.
  if (all.length === 0) return isReady && owner ? <EmptyList /> : <WaitingForChat />;
  if (keyword.trim() !== '') {
    return (
      <View style={styles.card}>
        <FoundChats conversations={all} keyword={keyword} />
      </View>
    );
  }
  return (
    <View {...ground} style={styles.fill}>
      <View style={[styles.card, { backgroundColor: v9.bgPage }]}>
        <LegendList
          data={items}
          keyExtractor={keyOf}
          getItemType={kindOf}
          renderItem={renderItem}
          estimatedItemSize={ROW_HEIGHT}
          getFixedItemSize={() => ROW_HEIGHT}
          recycleItems
          ListFooterComponent={ListEnd}
          showsVerticalScrollIndicator={false}
          onScroll={dismissConversationSwipeActions}
          style={styles.fill}
        />
      </View>
    </View>
  );
}

function EmptyList() {
  const t = useTexts();
  const navigation = useNavigation();
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.fill}>
      <View style={[common.cardFlat, styles.aiCard]}>
        <AiAssistantEntryRow />
      </View>
      <View style={styles.empty}>
        <EmptyState
          drawing="chats"
          title={t('conversation.empty')}
          subtitle={t('conversation.emptySub')}
        >
          <Button
            block
            label={t('conversation.createChat')}
            onPress={() => isConversationCreateShow.set(true)}
          />
          <Button
            block
            kind="tonal"
            label={t('conversation.scanAdd')}
            onPress={() => navigation.navigate('ScanQR')}
          />
        </EmptyState>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: {
    flex: 1,
    marginHorizontal: 16,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
  },
  // Without the line that parts the row from a next one.
  aiCard: { marginHorizontal: 16, height: ROW_HEIGHT - 1 },
  empty: { flex: 1, justifyContent: 'center' },
});
