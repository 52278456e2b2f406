import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { drawMessage, placementOf } from '@/chat/kinds/kindTable';
import { ChatLine } from '@/chat/kinds/lines/ChatLine';
import { useTexts } from '@/foundation/i18n/texts';
import { Boundary } from '@/foundation/ui/Boundary';
import type { MessageModel } from '@/platform/im/models';
import type { MessageRowData } from './messageRows';
import { MessageWithClickableAvatar } from './MessageWithClickableAvatar';
import { Timeline } from './Timeline';

interface MessageRowProps {
  row: MessageRowData<MessageModel>;
}

/**
 * One message with whatever stands above it. Drawn again only when its row has changed. Anybody's client can
 * write anything: a message that can't be drawn leaves the others readable.
 */
export const MessageRow = memo(function MessageRow({ row }: MessageRowProps) {
  const t = useTexts();
  const unreadable = () => (
    <View style={styles.line}>
      <ChatLine>{t('Chat.UNREADABLE_MESSAGE')}</ChatLine>
    </View>
  );
  return (
    <Boundary instead={unreadable}>
      <Row row={row} />
    </Boundary>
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
