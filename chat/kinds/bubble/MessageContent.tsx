import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppealButton } from '@/chat/notices/AppealButton';
import { FULL_LINES } from '@/foundation/ui/fullLines';
import { useBubbleColors } from './bubbleColors';
import { bubbleCorners } from './bubbleShape';
import { drawMessage, placementOf } from '@/chat/kinds/kindTable';
import type { ElementProps } from '@/chat/kinds/messageKind';
import { MessageQuote } from './MessageQuote';
import { parseMessageReply } from './quotedMessage';

interface MessageContentProps extends ElementProps {
  /** For measuring where the bubble stands on the screen. */
  ref?: Ref<View>;
}

/** The content of a message: in a bubble, or as a picture or card with its own frame. */
export function MessageContent({ ref, ...props }: MessageContentProps) {
  const { message, joinsPrevious, joinsNext } = props;
  const { ground, border } = useBubbleColors(message);
  const reply = parseMessageReply(message.cloudCustomData);
  const isBubble = placementOf(message) === 'bubble';
  const quote = reply && (
    <MessageQuote
      message={message}
      reply={reply}
      isAlone={!isBubble}
      onLongPress={props.onLongPress}
    />
  );
  if (!isBubble) {
    return (
      <View ref={ref} style={message.flow === 'out' && styles.mine}>
        {quote && <View style={styles.quoteAlone}>{quote}</View>}
        {drawMessage(props)}
      </View>
    );
  }
  return (
    <>
      <View
        ref={ref}
        style={[
          styles.bubble,
          bubbleCorners(message, { joinsPrevious, joinsNext }),
          { backgroundColor: ground, borderColor: border },
        ]}
      >
        {quote}
        {drawMessage(props)}
      </View>
      <AppealButton message={message} />
    </>
  );
}

const styles = StyleSheet.create({
  bubble: {
    ...FULL_LINES,
    flexShrink: 1,
    minWidth: 0,
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderWidth: StyleSheet.hairlineWidth,
  },
  mine: { alignItems: 'flex-end' },
  quoteAlone: { paddingHorizontal: 6 },
});
