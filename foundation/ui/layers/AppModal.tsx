import { memo, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { Layer } from '@/platform/device/Layer';
import { useAppearance } from '@/foundation/ui/appearance';
import { ToastHost } from '@/foundation/ui/toasts/toasts';
import { useCover } from './cover';
import { useOpenLayer } from './openLayers';

interface AppModalProps {
  visible: boolean;
  /** The system's back action. */
  onRequestClose: () => void;
  /** Like a page that opens over the others; it fades in otherwise. */
  comes?: 'fromBelow';
  children: ReactNode;
}

const FADE_MS = 180;
const SLIDE_MS = 280;

/**
 * A layer over the whole screen, system bars included. Toasts show above it. Sheets and dialogs are
 * made of it; on its own it is for what fills the screen.
 */
export function AppModal({ visible, onRequestClose, comes, children }: AppModalProps) {
  const { height } = useWindowDimensions();
  useOpenLayer(visible, onRequestClose);
  useCover(visible);
  const { isThere, progress } = useAppearance(visible, comes ? SLIDE_MS : FADE_MS);
  const entrance = useAnimatedStyle(() =>
    comes
      ? { transform: [{ translateY: (1 - progress.get()) * height }] }
      : { opacity: progress.get() },
  );
  if (!isThere) return null;
  return (
    <Layer isLeaving={!visible} onBack={onRequestClose}>
      <Animated.View style={[styles.fill, entrance]}>
        <AsItWas isLeaving={!visible}>{children}</AsItWas>
      </Animated.View>
      {visible && <ToastHost />}
    </Layer>
  );
}

interface AsItWasProps {
  isLeaving: boolean;
  children: ReactNode;
}

/** Keeps the last content while a layer fades out, also when its owner has cleared it by then. */
export const AsItWas = memo(
  function AsItWas({ children }: AsItWasProps) {
    return children;
  },
  (_, next) => next.isLeaving,
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
