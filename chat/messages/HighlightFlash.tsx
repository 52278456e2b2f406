import { useEffect, useState } from 'react';
import { Animated, Easing, Platform, StyleSheet } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { chatAccents } from '@/chat/core/chatColors';

const FLASHES_MS = 2400;

/** Flashes over a message that was searched for. */
export function HighlightFlash({ messageID }: { messageID: string }) {
  const isWanted = useChatContext((chat) => chat.hightedMessageID === messageID);
  return isWanted ? <Flash /> : null;
}

function Flash() {
  const end = useChatContext((chat) => chat.setHightedMessageID);
  const [time] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const flashing = Animated.timing(time, {
      toValue: 6,
      duration: FLASHES_MS,
      easing: Easing.linear,
      useNativeDriver: Platform.OS !== 'web',
    });
    flashing.start(({ finished }) => finished && end(''));
    return () => flashing.stop();
  }, [time, end]);
  const opacity = time.interpolate({
    inputRange: [0, 1, 2, 3, 4, 5, 6],
    outputRange: [0, 0.6, 0, 0.6, 0, 0.6, 0],
  });
  return <Animated.View style={[styles.flash, { opacity }]} />;
}

const styles = StyleSheet.create({
  flash: {
    ...StyleSheet.absoluteFill,
    borderRadius: 18,
    backgroundColor: chatAccents.found,
    pointerEvents: 'none',
  },
});
