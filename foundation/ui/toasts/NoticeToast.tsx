import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Overlay } from '@/foundation/ui/layers/overlay';

const FADE = 300;

interface ToastProps {
  text: string;
  visible: boolean;
  /** Called with false once the notice has faded out. */
  setVisible: (visible: boolean) => void;
  /** Milliseconds until it fades out. */
  duration?: number;
}

/** A short notice near the bottom edge, shown and owned by the element that has something to say. */
export function Toast({ text, visible, setVisible, duration = 1000 }: ToastProps) {
  const opacity = useSharedValue(0);
  const fading = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  useEffect(() => {
    if (!visible) return;
    opacity.set(0);
    opacity.set(withTiming(1, { duration: FADE }));
    let timer = setTimeout(() => {
      opacity.set(withTiming(0, { duration: FADE }));
      timer = setTimeout(() => setVisible(false), FADE);
    }, duration);
    return () => clearTimeout(timer);
  }, [visible, duration, setVisible, opacity]);

  if (!visible) return null;
  return (
    <Overlay>
      <View style={styles.place}>
        <Animated.View aria-live="polite" style={[styles.box, fading]}>
          <Text style={styles.text}>{text}</Text>
        </Animated.View>
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', bottom: 50, left: 0, right: 0, alignItems: 'center' },
  box: { maxWidth: '90%', padding: 8, borderRadius: 8, backgroundColor: fixedColors.notice },
  text: { color: fixedColors.white, fontSize: typography.base.fontSize },
});
