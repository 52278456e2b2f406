import { StyleSheet, Text, View } from 'react-native';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { Icon } from '@/foundation/ui/Icon';
import type { TYPES } from '@/platform/im/constants';
import { useBubbleColors } from '../bubbleColors';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';

type FileType = typeof TYPES.MSG_FILE;

function FileMessage({ message }: ElementProps<FileType>) {
  const { text: color } = useBubbleColors(message);
  return (
    <View style={styles.file}>
      <Icon name="document-outline" size={22} color={color} />
      <Text numberOfLines={2} style={[styles.name, { color }]}>
        {message.getMessageContent().name}
      </Text>
    </View>
  );
}

export const fileKind: MessageKind<FileType> = {
  placement: 'bubble',
  Element: FileMessage,
  preview: (_message, t) => t('preview.file'),
  actions: usualActions,
  press: (message) => void safeOpenUrl(message.getMessageContent().url, { webPagesOnly: true }),
};

const styles = StyleSheet.create({
  file: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 28 },
  name: { flexShrink: 1, fontSize: 16, lineHeight: 22 },
});
