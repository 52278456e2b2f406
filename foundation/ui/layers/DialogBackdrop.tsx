import { Pressable, StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { useAppearance } from '@/foundation/ui/appearance';
import { createLayerPile, useIsOnTop } from './pile';

interface DialogBackdropProps {
  /** Dims the screen; no more when the dialog goes away. */
  isDim?: boolean;
  /** Covers the screen whole, for pages that nobody may read any more. */
  hidesPage?: boolean;
  onPress: () => void;
  disabled?: boolean;
}

/** Under several dialogs, only the newest dims: the screen gets no darker with each of them. */
const dimming = createLayerPile();
const FADE_MS = 280;

/**
 * The dimmed screen behind a dialog or sheet; a tap on it leaves them. It stands after the dialog and
 * is drawn below it, so that a keyboard and a screen reader begin with the dialog.
 */
export function DialogBackdrop({
  isDim = false,
  hidesPage = false,
  onPress,
  disabled,
}: DialogBackdropProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { progress } = useAppearance(useIsOnTop(dimming, isDim), FADE_MS);
  const fade = useAnimatedStyle(() => ({ opacity: progress.get() }));
  return (
    <Pressable
      role="button"
      aria-label={t('common.cancel')}
      disabled={disabled}
      onPress={onPress}
      style={styles.backdrop}
    >
      <Animated.View style={[styles.shade, hidesPage && { backgroundColor: v9.bgPage }, fade]} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, zIndex: -1, cursor: 'auto' },
  shade: { ...StyleSheet.absoluteFill, backgroundColor: fixedColors.veil },
});
