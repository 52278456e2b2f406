import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChatLine } from '@/chat/kinds/lines/ChatLine';
import { useTexts } from '@/foundation/i18n/texts';
import { Boundary } from '@/foundation/ui/Boundary';

/** Other clients can send anything: a message that can't be drawn leaves the others readable. */
export function MessageBoundary({ children }: PropsWithChildren) {
  const t = useTexts();
  const unreadable = () => (
    <View style={styles.line}>
      <ChatLine>{t('Chat.UNREADABLE_MESSAGE')}</ChatLine>
    </View>
  );
  return <Boundary instead={unreadable}>{children}</Boundary>;
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: 48, paddingBottom: 16, alignItems: 'center' },
});
