import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { drawMessage, placementOf } from '@/chat/kinds/kindTable';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { MessageBoundary } from './MessageBoundary';
import type { MessageRowData } from './messageRows';
import { MessageWithClickableAvatar } from './MessageWithClickableAvatar';
import { Timeline } from './Timeline';

interface MessageRowProps {
  row: MessageRowData<ChatMessage>;
}

/** One message with the day or line above it. Renders again only when its row has changed. */
export const MessageRow = memo(function MessageRow({ row }: MessageRowProps) {
  return (
    <MessageBoundary>
      <Row row={row} />
    </MessageBoundary>
  );
});

function Row({ row }: MessageRowProps) {
  const { message, startsDay } = row;
  const placement = placementOf(message);
  return (
    <>
      {startsDay && <Timeline time={message.time * 1000} />}
      {placement === 'line' && <View style={styles.line}>{drawMessage({ message })}</View>}
      {(placement === 'bubble' || placement === 'bare') && <MessageWithClickableAvatar row={row} />}
    </>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: 48, paddingBottom: 16, alignItems: 'center' },
});
