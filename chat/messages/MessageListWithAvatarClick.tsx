import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Platform,
  StyleSheet,
  Text,
  View,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
} from 'react-native';
import { dismissChatToolbox } from '@/chat/composer/composers';
import { useChatContext } from '@/chat/core/ChatContext';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { subscribeChatFollowLatestIntent } from '@/chat/core/followLatest';
import { subscribeUnfolding } from '@/chat/core/unfolding';
import { placementOf } from '@/chat/kinds/kindTable';
import { GroupJoinApplicationTip } from '@/chat/notices/GroupJoinApplicationTip';
import { chatSendGuardNotice } from '@/chat/sending/sendGuardNotice';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { typography } from '@/foundation/theme/tokens';
import { WhenSlow } from '@/foundation/ui/page/EmptyState';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';
import { longPressedMessage } from './longPressedMessage';
import { createMessageListController } from './listController';
import { MessageRow } from './MessageRow';
import { buildMessageRows, type MessageRowData } from './messageRows';
import { openConversationSource } from './openConversationSource';
import { TerminalNotice } from './TerminalNotice';
import { ToNewest } from './ToNewest';
import { useScrollGestures } from './useScrollGestures';
import { useLocatedMessage } from './useLocatedMessage';
import { useReadAloud } from './useReadAloud';
import { useReadWhileSeen } from './useReadWhileSeen';

type Row = MessageRowData<ChatMessage>;

/** The messages of the open conversation. A chat that closes keeps them while its page slides away. */
export function MessageListWithAvatarClick() {
  const id = useChatContext((chat) => chat.currentConversation?.conversationID);
  const [open, setOpen] = useState({ id, shown: id, times: 0 });
  if (open.id !== id) {
    setOpen(id ? { id, shown: id, times: open.times + 1 } : { ...open, id });
  }
  if (!open.shown) return <View style={styles.fill} />;
  // A list of its own for each opening, so that none inherits the place of another.
  return <ConversationMessages key={open.times} conversationID={open.shown} />;
}

function ConversationMessages({ conversationID }: { conversationID: string }) {
  const [control] = useState(() =>
    createMessageListController(openConversationSource(conversationID)),
  );
  const {
    messages,
    isWhole,
    isMounted,
    isRevealed,
    isLoadingOlder,
    follows,
    isAway,
    isLocating,
    toEnd,
  } = useStore(control.drawn);
  const rows = useRows(messages, isWhole);
  const list = useRef<LegendListRef>(null);
  const gestures = useScrollGestures(control);
  useReadAloud(conversationID);
  useReadWhileSeen(conversationID, !isAway && !isLocating);

  useEffect(() => {
    void control.open();
    const ends = [
      TUIStore.watch(StoreName.CHAT, { messageList: control.ingest }),
      // After a send the list scrolls to the new message.
      subscribeChatFollowLatestIntent((intent) => {
        if (intent.conversationID === conversationID) control.followLatestForUserAction();
      }),
      subscribeUnfolding(control.onUnfolded),
      control.close,
    ];
    return () => ends.forEach((end) => end());
  }, [control, conversationID]);
  // New messages wait while a menu points at one: it would point at another.
  useEffect(
    () =>
      longPressedMessage.subscribe(() =>
        longPressedMessage.get() ? control.onGestureBegan() : control.onGestureEnded(),
      ),
    [control],
  );
  useLayoutEffect(() => {
    if (toEnd) void list.current?.scrollToEnd({ animated: false }).then(control.onScrolledToEnd);
  }, [toEnd, control]);

  const jump = useCallback(async (key: string) => {
    // The rows are drawn first.
    await new Promise((resolve) => setTimeout(resolve, 0));
    await list.current?.scrollToKey({ key, animated: false, viewPosition: 0.5 });
    // Rows around it that are measured late don't push it away.
    list.current?.anchorVisibleContent({ key });
  }, []);
  useLocatedMessage(conversationID, control, isRevealed, jump);

  const readMetrics = () => {
    const state = list.current?.getState();
    return (
      state && {
        // Goes below 0 when rows above shrink at the very top; the screen never does.
        offsetY: Math.max(0, state.scroll),
        contentHeight: state.contentLength,
        viewportHeight: state.scrollLength,
      }
    );
  };
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    control.onScrolled({
      offsetY: contentOffset.y,
      contentHeight: contentSize.height,
      viewportHeight: layoutMeasurement.height,
    });
    gestures.onScrolled();
  };

  return (
    <View {...touched} {...gestures.around} style={styles.fill}>
      {isRevealed && rows.length === 0 && <Nothing conversationID={conversationID} />}
      {isMounted && rows.length > 0 && (
        <View style={[styles.fill, !isRevealed && styles.hidden]}>
          <LegendList
            ref={list}
            data={rows}
            keyExtractor={(row: Row) => row.renderKey}
            getItemType={shapeOf}
            estimatedItemSize={64}
            recycleItems
            renderItem={({ item }: { item: Row }) => <MessageRow row={item} />}
            initialScrollAtEnd
            maintainVisibleContentPosition
            maintainScrollAtEnd={follows ? FOLLOWING : false}
            onReady={() => control.onReady(readMetrics)}
            onScroll={onScroll}
            scrollEventThrottle={16}
            ListHeaderComponent={<HistoryStart isLoading={isLoadingOlder} />}
            ListFooterComponent={<ListEnd conversationID={conversationID} />}
            keyboardShouldPersistTaps="handled"
            // Android knows no "interactive"; in a browser the list's own scrolling would count as a drag.
            keyboardDismissMode={Platform.OS === 'web' ? 'none' : 'on-drag'}
            showsVerticalScrollIndicator={false}
            {...gestures.props}
          />
        </View>
      )}
      {isAway && <ToNewest onPress={control.followLatestForUserAction} />}
    </View>
  );
}

/**
 * Touching the messages closes the panel below the field: once the finger has left, so that no message moves away under
 * it, and not while the menu of a message is open.
 */
const lifted = () =>
  void runAfterInteractions(() => !longPressedMessage.get() && dismissChatToolbox());
const touched =
  Platform.OS === 'web'
    ? { onPointerUp: lifted, onPointerCancel: lifted }
    : { onTouchEnd: lifted, onTouchCancel: lifted };

/** Rows that are built alike take each other's place while the list scrolls. */
const shapeOf = ({ message, startsDay, joinsPrevious }: Row) =>
  `${message.type} ${message.flow} ${startsDay} ${joinsPrevious}`;

const FOLLOWING = {
  animated: false,
  on: { dataChange: true, itemLayout: true, layout: true, footerLayout: true },
};

function useRows(messages: readonly ChatMessage[], isWhole: boolean): Row[] {
  // The time zone decides where a day begins.
  const zone = useStore(timeZone);
  const [known, setKnown] = useState<{
    messages: readonly ChatMessage[];
    isWhole: boolean;
    rows: Row[];
    byID: ReadonlyMap<string, Row>;
    zone: string;
  }>({ messages: [], isWhole, rows: [], byID: new Map(), zone });
  if (known.messages === messages && known.isWhole === isWhole && known.zone === zone) {
    return known.rows;
  }
  // Hidden messages begin no day, and don't split runs of one sender.
  const shown = messages.filter((message) => placementOf(message) !== 'hidden');
  const isLine = (message: ChatMessage) => placementOf(message) === 'line';
  const rows = buildMessageRows(shown, known.byID, isLine, isWhole);
  setKnown({
    messages,
    isWhole,
    rows,
    byID: new Map(rows.map((row) => [row.message.ID, row])),
    zone,
  });
  return rows;
}

/** As high with a spinner or the words as without, so that nothing jumps when older messages come. */
function HistoryStart({ isLoading }: { isLoading: boolean }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const isCompleted = useEngineData(StoreName.CHAT, 'isCompleted');
  return (
    <View style={styles.start}>
      {isLoading && <ActivityIndicator size="small" color={v9.textSub} />}
      {isCompleted && !isLoading && (
        <Text style={[styles.words, { color: v9.textSub }]}>{t('chat.historyStart')}</Text>
      )}
    </View>
  );
}

function ListEnd({ conversationID }: { conversationID: string }) {
  const isGroup = isGroupConversation(conversationID);
  return (
    <>
      {isGroup && <GroupJoinApplicationTip groupID={peerOf(conversationID)} />}
      <TerminalNotice conversationID={conversationID} />
    </>
  );
}

/** An empty chat, or one that still loads over a slow connection. */
function Nothing({ conversationID }: { conversationID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const isCompleted = useEngineData(StoreName.CHAT, 'isCompleted');
  // Users who can't write here aren't asked to say hello.
  const isBlocked = useStore(
    chatSendGuardNotice,
    (notice) => notice?.conversationID === conversationID,
  );
  if (isCompleted && isBlocked) return null;
  return (
    <View style={styles.nothing}>
      {isCompleted ? (
        <Text style={[styles.words, { color: v9.textSub }]}>
          {t(isSystemImAccount(conversationID) ? 'messageList.noNotices' : 'messageList.empty')}
        </Text>
      ) : (
        <WhenSlow>
          <ActivityIndicator color={v9.textSub} />
        </WhenSlow>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { opacity: 0, pointerEvents: 'none' },
  start: { height: 32, alignItems: 'center', justifyContent: 'center' },
  words: { ...typography.caption },
  nothing: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
