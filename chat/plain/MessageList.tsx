/*
 * Shows the open conversation's messages from the chat engine, oldest at the top, and loads older
 * ones when the start is reached. Deleted and hidden messages are dropped first, then the rest
 * become rows with day marks, centred lines or bubbles. Two subscriptions move the list from
 * outside: one to a message that was asked for, one to the end. The picture opened from a bubble
 * is state here, because the full-screen view lies beside the list and not in a row.
 */
import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { useEffect, useRef, useState } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { subscribeChatFollowLatestIntent } from '@/chat/core/followLatest';
import { drawMessage, placementOf } from '@/chat/kinds/kindTable';
import { pendingLocateMessage } from '@/chat/messages/locateMessage';
import { buildMessageRows, type MessageRowData } from '@/chat/messages/messageRows';
import { getMessageRenderKey } from '@/chat/messages/presentation';
import { Timeline } from '@/chat/messages/Timeline';
import { useReadWhileSeen } from '@/chat/messages/useReadWhileSeen';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { StoreName, type TYPES } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { Message } from './Message';
import { PreviewImage } from './PreviewImage';

type Row = MessageRowData<ChatMessage>;

/**
 * Ends at once when the engine has the whole history. A failed load becomes a warning here, as the
 * caller drops the promise; reaching the start again can try anew.
 */
const loadMoreMessage = singleFlight(async () => {
  if (TUIStore.getData(StoreName.CHAT, 'isCompleted')) return;
  await TUIChatService.getMessageList().catch((error: unknown) =>
    console.warn('[chat] older messages not loaded', error),
  );
});

/**
 * Used both to build the rows and to draw them. The two must agree, or a centred line would be
 * grouped like a bubble.
 */
const isLine = (message: ChatMessage) => placementOf(message) === 'line';

/** The messages of the open conversation, as they are in the chat engine. */
export function MessageList() {
  const messages = useEngineData(StoreName.CHAT, 'messageList');
  const list = useRef<LegendListRef>(null);
  const [picture, setPicture] = useState<ChatMessage<typeof TYPES.MSG_IMAGE> | null>(null);
  const conversationID = useChatContext((chat) => chat.currentConversation?.conversationID);
  const flash = useChatContext((chat) => chat.setHightedMessageID);
  useReadWhileSeen(conversationID ?? '', true);

  // Subscribes anew for each conversation, since showQuoted compares with the conversationID it
  // was created with.
  useEffect(() => {
    const showQuoted = () => {
      const wanted = pendingLocateMessage.get();
      // A request for another conversation stays in the store, untouched, for the list that shows
      // that one.
      if (!wanted || wanted.conversationID !== conversationID) return;
      // Taken out before the search, so a request is served once, even if the message isn't found.
      // Subscribers told about the null stop at the check above.
      pendingLocateMessage.set(null);
      const { messageID: ID } = wanted;
      const message = TUIStore.getMessageModel(ID);
      if (!message) {
        return showToast({ type: 'info', text1: t('Chat.UNABLE_TO_QUOTED_MESSAGE') });
      }
      // Rows are found by key and not by index, so this key has to equal the renderKey that
      // keyExtractor returns. A viewPosition of 0.5 puts the row in the middle.
      void list.current?.scrollToKey({ key: getMessageRenderKey(message), viewPosition: 0.5 });
      flash(ID);
    };
    const ends = [
      pendingLocateMessage.subscribe(showQuoted),
      subscribeChatFollowLatestIntent(() => void list.current?.scrollToEnd()),
    ];
    // Both subscriptions return the function that ends them; without these calls an old list would
    // go on answering.
    return () => ends.forEach((end) => end());
  }, [conversationID, flash]);

  // Filtering comes before buildMessageRows, so that neighbours and day starts are worked out
  // among the messages that are drawn. The list is mounted with the first of them, because
  // initialScrollAtEnd counts at mounting; the key gives another conversation a fresh list that
  // starts at its end.
  const shown = messages.filter((one) => !one.isDeleted && placementOf(one) !== 'hidden');
  return (
    <View style={styles.fill}>
      {shown.length > 0 && (
        <LegendList
          key={conversationID}
          ref={list}
          data={buildMessageRows(shown, new Map(), isLine, true)}
          keyExtractor={({ renderKey }: Row) => renderKey}
          estimatedItemSize={64}
          renderItem={({ item }: { item: Row }) => (
            <>
              {item.startsDay && <Timeline time={item.message.time * 1000} />}
              {isLine(item.message) ? (
                <View style={styles.line}>{drawMessage({ message: item.message })}</View>
              ) : (
                <Message row={item} onPicture={setPicture} />
              )}
            </>
          )}
          initialScrollAtEnd
          maintainVisibleContentPosition
          maintainScrollAtEnd
          onStartReached={() => void loadMoreMessage()}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={Platform.OS === 'web' ? 'none' : 'on-drag'}
          showsVerticalScrollIndicator={false}
        />
      )}
      <PreviewImage message={picture} onClose={() => setPicture(null)} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  line: { paddingHorizontal: 48, paddingBottom: 16, alignItems: 'center' },
});
