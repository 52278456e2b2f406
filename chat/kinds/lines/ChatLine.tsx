import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';

/** A line about an event in the chat, such as a new member, and not a message. */
export function ChatLine({ children }: { children: ReactNode }) {
  const { v9 } = useAppTheme().theme;
  return (
    <Text numberOfLines={2} style={[styles.line, { color: v9.textSub }]}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  line: { ...typography.caption, textAlign: 'center' },
});
