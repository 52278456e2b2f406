import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBubbleColors } from './bubbleColors';
import { bubbleCorners } from './bubbleShape';
import { drawMessage, placementOf } from './kindTable';
import type { ElementProps } from './messageKind';

interface MessageContentProps extends ElementProps {
  /** For measuring where the bubble stands on the screen. */
  ref?: Ref<View>;
}

/** What somebody said: in a bubble, or as a picture or card with a frame of its own. */
export function MessageContent({ ref, ...props }: MessageContentProps) {
  const { message, joinsPrevious, joinsNext } = props;
  const { ground } = useBubbleColors(message);
  const isBubble = placementOf(message) === 'bubble';
  return (
    <View
      ref={ref}
      style={
        isBubble && [
          styles.bubble,
          bubbleCorners(message, { joinsPrevious, joinsNext }),
          { backgroundColor: ground },
        ]
      }
    >
      {drawMessage(props)}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: { flexShrink: 1, minWidth: 0, paddingHorizontal: 14, paddingVertical: 9 },
});
