/*
 * Draws one message row: the sender's picture at the left for received messages, the bubble, and
 * the sending status for the user's own. What a press does depends on the kind of message. A long
 * press measures the bubble and puts message and rectangle into the longPressedMessage store, so
 * the row itself opens no menu.
 */
import { useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { MessageContent } from '@/chat/kinds/bubble/MessageContent';
import { pressMessage } from '@/chat/kinds/kindTable';
import { ChatInlineMessageStatus } from '@/chat/messages/ChatInlineMessageStatus';
import { showFailedMenu } from '@/chat/messages/failedMenu';
import { HighlightFlash } from '@/chat/messages/HighlightFlash';
import { longPressedMessage } from '@/chat/messages/longPressedMessage';
import type { MessageRowData } from '@/chat/messages/messageRows';
import { SelectionLayer, useIsSelecting } from '@/chat/messages/SelectionLayer';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';

interface MessageProps {
  row: MessageRowData<ChatMessage>;
  onPicture(message: ChatMessage<typeof TYPES.MSG_IMAGE>): void;
}

/** A message beside its sender's picture, which stands at the last of several. */
export function Message({ row, onPicture }: MessageProps) {
  // Both flags come from the row's neighbours. With joinsNext the row keeps 2 below it instead of
  // 16 and leaves the picture out, but its 32 wide box stays, so that the bubbles of one sender
  // line up.
  const { message, joinsPrevious, joinsNext } = row;
  const { ID, flow, status, from, avatar, nick } = message;
  const bubble = useRef<View>(null);
  const isMine = flow === 'out';
  const isSelecting = useIsSelecting(message);
  // A picture goes up to the owner of the row, which holds the full-screen view; other kinds are
  // handled by pressMessage.
  const press = () =>
    message.type === TYPES.MSG_IMAGE ? onPicture(message) : pressMessage(message);
  // Given to the Pressable and to MessageContent, so both ways of holding end here. The measuring
  // answers later through its callback, in window coordinates, and nothing happens if the bubble
  // isn't mounted.
  const hold = () => {
    // A message still being sent or failed gets no long-press actions; a failed one has its own
    // menu behind the status icon.
    if (status !== 'success') return;
    bubble.current?.measureInWindow((x, y, width, height) =>
      longPressedMessage.set({ message, bubble: { x, y, width, height } }),
    );
  };
  return (
    <View style={[styles.row, isMine && styles.mine, { paddingBottom: joinsNext ? 2 : 16 }]}>
      {!isMine && (
        <View style={styles.avatar}>
          {!joinsNext && (
            <SystemImAvatar userId={from} uri={avatar} name={nick || from} size={32} />
          )}
        </View>
      )}
      <Pressable onPress={press} onLongPress={hold} style={styles.content}>
        <MessageContent
          ref={bubble}
          message={message}
          joinsPrevious={joinsPrevious}
          joinsNext={joinsNext}
          onLongPress={hold}
        />
        <HighlightFlash messageID={ID} />
      </Pressable>
      {isMine && (
        <ChatInlineMessageStatus
          status={status}
          conversationType={message.conversationType}
          isPeerRead={message.isPeerRead}
          isFailed={status === 'fail'}
          onPressFailedStatus={() => void showFailedMenu(message, undefined)}
        />
      )}
      {isSelecting && <SelectionLayer message={message} />}
    </View>
  );
}

/**
 * The reversed row puts the user's bubble at the right edge and the status, a later child, to its
 * left. With minWidth 0 and flexShrink the bubble can become narrower than its content.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8, paddingHorizontal: 12 },
  mine: { flexDirection: 'row-reverse' },
  avatar: { width: 32, minHeight: 32 },
  content: { flexShrink: 1, minWidth: 0, maxWidth: '80%' },
});
