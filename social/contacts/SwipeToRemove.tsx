import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import { ConversationSwipeRow } from '@/chat/list/ConversationSwipeRow';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';

interface SwipeToRemoveProps {
  id: string;
  label: string;
  isBusy: boolean;
  onRemove(): void;
  children: ReactNode;
}

const WIDTH = 72;

/** A row that uncovers one red button. */
export function SwipeToRemove({ id, label, isBusy, onRemove, children }: SwipeToRemoveProps) {
  const { colors, v9 } = useAppTheme().theme;
  const button = () => (
    <Tappable
      disabled={isBusy}
      onPress={onRemove}
      style={[styles.button, { backgroundColor: v9.dangerSolid }]}
    >
      {isBusy ? (
        <ActivityIndicator color={colors.textOnSolidPrimary} />
      ) : (
        <Text style={[styles.text, { color: colors.textOnSolidPrimary }]}>{label}</Text>
      )}
    </Tappable>
  );
  return (
    <ConversationSwipeRow id={id} rightContentWidth={WIDTH} rightContent={button}>
      {children}
    </ConversationSwipeRow>
  );
}

const styles = StyleSheet.create({
  button: { width: WIDTH, alignItems: 'center', justifyContent: 'center' },
  text: { ...typography.base, fontWeight: '600' },
});
