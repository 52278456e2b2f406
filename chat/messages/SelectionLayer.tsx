import { Pressable, StyleSheet, View } from 'react-native';
import {
  canMessageBeSelectedForForward,
  messageMultiSelect,
  toggleMessageSelection,
} from '@/chat/actions/multiSelect';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import type { ChatMessage } from '@/platform/im/models/messageModels';

/** Several messages are being picked, and this one can be among them. */
export const useIsSelecting = (message: ChatMessage): boolean =>
  useStore(messageMultiSelect, ({ active }) => active) && canMessageBeSelectedForForward(message);

/** Lies over the whole row: whatever is touched in it picks it, and nothing in it opens. */
export function SelectionLayer({ message }: { message: ChatMessage }) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const isSelected = useStore(messageMultiSelect, ({ selected }) => selected.has(message.ID));
  return (
    <Pressable
      role="checkbox"
      aria-checked={isSelected}
      aria-label={t(isSelected ? 'messageList.deselect' : 'messageList.select')}
      onPress={() => toggleMessageSelection(message)}
      style={styles.layer}
    >
      <View
        style={[
          styles.tick,
          { borderColor: isSelected ? v9.brand : v9.textSub },
          isSelected && { backgroundColor: v9.brand },
        ]}
      >
        {isSelected && <Icon name="checkmark" size={15} color={colors.textOnSolidPrimary} />}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, justifyContent: 'center', paddingLeft: 12 },
  tick: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
