import { StyleSheet, Text } from 'react-native';
import type { TYPES } from '@/platform/im/constants';
import { withEmojiCharacters } from '@/platform/im/basicEmoji';
import { useBubbleColors } from '../bubbleColors';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';

type TextType = typeof TYPES.MSG_TEXT;

function TextMessage({ message }: ElementProps<TextType>) {
  const { text: color } = useBubbleColors(message);
  const { text } = message.getMessageContent();
  return (
    <Text selectable style={[styles.text, { color }]}>
      {text.map((piece) => (piece.name === 'text' ? piece.text : piece.emojiKey)).join('')}
    </Text>
  );
}

export const textKind: MessageKind<TextType> = {
  placement: 'bubble',
  Element: TextMessage,
  preview: ({ payload }) => withEmojiCharacters(payload.text),
  actions: usualActions,
};

const styles = StyleSheet.create({ text: { fontSize: 16, lineHeight: 22 } });
