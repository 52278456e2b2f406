import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  StyleSheet,
  Text,
  View,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
} from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { useEngineData } from '@/chat/core/engineData';
import { subscribeChatFollowLatestIntent } from '@/chat/core/followLatest';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import type { MessageModel } from '@/platform/im/models';
import { ImagePreview } from './ImagePreview';
import { MessageRow } from './MessageRow';
import { buildMessageRows, type MessageRowData } from './messageRows';

/** Nearer to the end than this, the list goes along with new messages. */
const FOLLOWS_WITHIN = 80;

function useRows(messages: readonly MessageModel[]): MessageRowData[] {
  const [known, setKnown] = useState<{
    messages: readonly MessageModel[];
    rows: MessageRowData[];
    byKey: ReadonlyMap<string, MessageRowData>;
  }>({ messages: [], rows: [], byKey: new Map() });
  if (known.messages === messages) return known.rows;
  const rows = buildMessageRows(messages, known.byKey);
  setKnown({ messages, rows, byKey: new Map(rows.map((row) => [row.key, row])) });
  return rows;
}

/** The open conversation: begins at the newest message, grows at both ends, never jumps. */
export function MessageList() {
  const { currentConversation, messageList } = useChatContext();
  const id = currentConversation?.conversationID;
  if (!id || messageList.length === 0) return <View style={styles.fill} />;
  // A list of its own for each conversation, so that none inherits the place of another.
  return (
    <ConversationMessages
      key={id}
      conversationID={id}
      isGroup={currentConversation.type === TYPES.CONV_GROUP}
    />
  );
}

function ConversationMessages({
  conversationID,
  isGroup,
}: {
  conversationID: string;
  isGroup: boolean;
}) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { messageList, refreshing, loadMoreMessage } = useChatContext();
  const isCompleted = useEngineData(StoreName.CHAT, 'isCompleted');
  const rows = useRows(messageList);
  const list = useRef<LegendListRef>(null);
  const [isReady, setReady] = useState(false);
  const [isFollowing, setFollowing] = useState(true);
  const [preview, setPreview] = useState<string | null>(null);

  const newest = messageList.at(-1);
  const [seenUpTo, setSeenUpTo] = useState(newest?.ID);
  if (isFollowing && newest && seenUpTo !== newest.ID) setSeenUpTo(newest.ID);
  const unseen = isFollowing ? 0 : countAfter(messageList, seenUpTo);

  const goToEnd = () => {
    setFollowing(true);
    void list.current?.scrollToEnd({ animated: true });
  };
  // Whoever sends something wants to see it arrive.
  useEffect(
    () =>
      subscribeChatFollowLatestIntent((intent) => {
        if (intent.conversationID !== conversationID) return;
        setFollowing(true);
        void list.current?.scrollToEnd({ animated: false });
      }),
    [conversationID],
  );

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (!isReady) return;
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const left = contentSize.height - layoutMeasurement.height - contentOffset.y;
    setFollowing(left < FOLLOWS_WITHIN);
  };

  const onPressFailed = (message: MessageModel) =>
    showThemedAlert({
      title: t('chat.sendFailTitle'),
      message: t('chat.sendFailResendConfirm'),
      buttons: [
        {
          text: t('common.delete'),
          style: 'destructive',
          onPress: () => void TUIChatService.deleteMessage([message]),
        },
        {
          text: t('chat.resend'),
          // Another failure shows at the message itself.
          onPress: () => void TUIChatService.resendMessage(message).catch(() => undefined),
        },
      ],
    });

  return (
    <View
      // What appears above or below the list takes room from it.
      onLayout={() => isFollowing && void list.current?.scrollToEnd({ animated: false })}
      style={styles.fill}
    >
      <LegendList
        ref={list}
        data={rows}
        keyExtractor={(row) => row.key}
        getItemType={(row) => row.message.type}
        estimatedItemSize={64}
        renderItem={({ item }) => (
          <MessageRow
            row={item}
            isGroup={isGroup}
            onPressFailed={onPressFailed}
            onPressImage={(message) => setPreview(message.ID)}
          />
        )}
        maintainVisibleContentPosition
        initialScrollAtEnd={!isReady}
        onReady={() => setReady(true)}
        maintainScrollAtEnd={
          isFollowing ? { animated: false, on: { itemLayout: true, layout: true } } : false
        }
        alignItemsAtEnd
        onScroll={onScroll}
        scrollEventThrottle={32}
        onStartReachedThreshold={1}
        onStartReached={() => void loadMoreMessage()}
        ListHeaderComponent={
          // As high with the spinner as without, so that nothing jumps when older messages come.
          <View style={isCompleted ? styles.beginning : styles.head}>
            {refreshing && <ActivityIndicator color={v9.textSub} />}
          </View>
        }
        ListFooterComponent={<View style={styles.foot} />}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="interactive"
      />
      {!isFollowing && (
        <Tappable
          aria-label={unseen > 0 ? String(unseen) : t('chat.historyStart')}
          onPress={goToEnd}
          style={[styles.toEnd, { backgroundColor: v9.bgCard, borderColor: v9.divider }]}
        >
          <Icon name="chevron-down" size={20} color={v9.brand} />
          {unseen > 0 && <Text style={[styles.unseen, { color: v9.brand }]}>{unseen}</Text>}
        </Tappable>
      )}
      <ImagePreview
        messages={messageList}
        shown={preview}
        onShow={setPreview}
        onClose={() => setPreview(null)}
      />
    </View>
  );
}

function countAfter(messages: readonly MessageModel[], id: string | undefined): number {
  let count = 0;
  for (let at = messages.length - 1; at >= 0 && messages[at]?.ID !== id; at -= 1) count += 1;
  return count;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  beginning: { height: 8 },
  head: { height: 44, justifyContent: 'center' },
  foot: { height: 12 },
  toEnd: {
    position: 'absolute',
    right: 14,
    bottom: 14,
    minWidth: 44,
    height: 44,
    paddingHorizontal: 12,
    borderRadius: 22,
    borderWidth: StyleSheet.hairlineWidth,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    boxShadow: '0 2px 10px rgba(0,0,0,0.12)',
  },
  unseen: { fontSize: 14, fontWeight: '600' },
});
