import { Pressable, StyleSheet } from 'react-native';
import {
  canMessageBeSelectedForForward,
  messageMultiSelect,
  toggleMessageSelection,
} from '@/chat/actions/multiSelect';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { Tick } from '@/foundation/ui/Tick';
import type { ChatMessage } from '@/platform/im/models/messageModels';

/** Whether the user is selecting messages, and this one can be selected. */
export const useIsSelecting = (message: ChatMessage): boolean =>
  useStore(messageMultiSelect, ({ active }) => active) && canMessageBeSelectedForForward(message);

/** Covers the whole row while messages are selected: any touch selects it, and nothing in it opens. */
export function SelectionLayer({ message }: { message: ChatMessage }) {
  const t = useTexts();
  const isSelected = useStore(messageMultiSelect, ({ selected }) => selected.has(message.ID));
  const deed = t(isSelected ? 'messageList.deselect' : 'messageList.select');
  return (
    <Pressable
      role="checkbox"
      aria-checked={isSelected}
      aria-label={`${deed}, ${wordsOfMessage(message, t)}`}
      onPress={() => toggleMessageSelection(message)}
      style={styles.layer}
    >
      <Tick isOn={isSelected} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, justifyContent: 'center', paddingLeft: 12 },
});
