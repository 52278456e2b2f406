import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View, type LayoutChangeEvent } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { Layer } from '@/platform/device/Layer';
import { AsItWas } from './AppModal';
import { useAppearance } from '@/foundation/ui/appearance';
import { DialogBackdrop } from './DialogBackdrop';
import { useOpenLayer } from './openLayers';
import { createLayerPile, useIsOnTop } from './pile';
import { IsOnSheet } from '@/foundation/ui/ground';
import { HeaderEnd } from '@/foundation/ui/page/HeaderEnd';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { ToastHost } from '@/foundation/ui/toasts/toasts';

export interface SheetProps {
  visible: boolean;
  /** The system's back action, Escape, a tap beside the sheet, or a pull downwards. */
  onClose: () => void;
  /** The system's back action and Escape alone, where they lead to an earlier step. */
  onBack?: () => void;
  title?: string;
  /** Beside the title, such as "Cancel" and "Next". */
  left?: ReactNode;
  right?: ReactNode;
  /** Stays in place while the content scrolls. */
  footer?: ReactNode;
  /** Something runs that has to end first: nothing closes the sheet. */
  isLocked?: boolean;
  /** As high as a sheet can be, whatever it holds; for lists that fill while they are looked at. */
  isTall?: boolean;
  /** Lists and scroll views among them shrink to the room there is. */
  children: ReactNode;
}

const SLIDE_MS = 280;
const GROW_MS = 200;
const HIGHEST = 0.88;
const PULL_BEGINS = 16;
/** A pull over this part of the sheet, or this fast, closes it. */
const FAR = 0.3;
const FAST_PX_PER_S = 900;

/** Only the topmost sheet shows; the one below comes back afterwards. */
const sheets = createLayerPile();

/** Comes from below over the dimmed screen, follows the finger, and is as high as its content. */
export function Sheet(props: SheetProps) {
  const { visible, onClose, onBack = onClose, isLocked = false } = props;
  useOpenLayer(visible && !isLocked, onClose);
  const { isThere } = useAppearance(visible, SLIDE_MS);
  const { progress } = useAppearance(useIsOnTop(sheets, visible), SLIDE_MS);
  if (!isThere) return null;
  return (
    <Layer isLeaving={!visible} onBack={() => !isLocked && onBack()}>
      <KeyboardAvoider>
        <SheetPanel {...props} progress={progress} />
      </KeyboardAvoider>
      <DialogBackdrop isDim={visible} disabled={isLocked} onPress={onClose} />
      {visible && <ToastHost />}
    </Layer>
  );
}

interface SheetPanelProps extends SheetProps {
  progress: SharedValue<number>;
}

function SheetPanel(props: SheetPanelProps) {
  const { progress, visible, onClose, isLocked, isTall } = props;
  const { title, left, right, footer, children } = props;
  const common = commonStylesFor(useAppTheme().theme);
  const { top, bottom } = useAppSafeAreaInsets();
  const { height: windowHeight } = useWindowDimensions();
  const [room, setRoom] = useState(windowHeight);
  const highest = Math.min(HIGHEST * windowHeight, room - top - 8);
  const height = useSharedValue(0);
  const pulled = useSharedValue(0);

  useEffect(() => {
    // It leaves from where the finger let it go.
    if (visible) pulled.set(withTiming(0, { duration: GROW_MS }));
    else cancelAnimation(pulled);
  }, [visible, pulled]);

  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    const next = nativeEvent.layout.height;
    height.set(height.get() === 0 ? next : withTiming(next, { duration: GROW_MS }));
  };
  const pull = useMemo(
    () =>
      Gesture.Pan()
        .enabled(visible && !isLocked)
        .runOnJS(true)
        // Begins later than the scrolling of a list, so that lists in the sheet can be scrolled.
        .activeOffsetY(PULL_BEGINS)
        .failOffsetY(-PULL_BEGINS)
        .failOffsetX([-24, 24])
        .onUpdate(({ translationY }) => pulled.set(Math.max(0, translationY - PULL_BEGINS)))
        .onEnd(({ translationY, velocityY }) => {
          const isClosing = translationY > FAR * height.get() || velocityY > FAST_PX_PER_S;
          if (isClosing) onClose();
          // `onClose` may keep the sheet open, to ask first.
          pulled.set(withDelay(isClosing ? 100 : 0, withTiming(0, { duration: GROW_MS })));
        }),
    [visible, isLocked, onClose, pulled, height],
  );
  const place = useAnimatedStyle(() => {
    // Out of sight until its height is known.
    const whole = height.get() || windowHeight;
    const away = (1 - progress.get()) * (whole - pulled.get());
    return { height: height.get(), transform: [{ translateY: pulled.get() + away }] };
  });

  return (
    <View
      pointerEvents="box-none"
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
      style={styles.place}
    >
      <GestureDetector gesture={pull} touchAction="none">
        <Animated.View style={[common.sheet, styles.panel, place]}>
          <View
            onLayout={measure}
            style={[
              styles.content,
              { maxHeight: highest, paddingBottom: Math.max(bottom, 16) },
              isTall && { height: highest },
            ]}
          >
            <AsItWas isLeaving={!visible}>
              <View>
                <View style={common.sheetHandle} />
                {title || left || right ? (
                  <View style={styles.titleRow}>
                    <HeaderEnd>{left}</HeaderEnd>
                    <Text role="heading" {...SNUG_TEXT} style={[common.headerTitle, styles.title]}>
                      {title}
                    </Text>
                    <HeaderEnd isRight>{right}</HeaderEnd>
                  </View>
                ) : null}
              </View>
              <IsOnSheet value>{children}</IsOnSheet>
              {footer}
            </AsItWas>
          </View>
        </Animated.View>
      </GestureDetector>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1, justifyContent: 'flex-end' },
  panel: { paddingTop: 0, overflow: 'hidden' },
  // Its own height leads; the panel around it follows by and by.
  content: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    paddingHorizontal: 16,
    paddingTop: 10,
    gap: 12,
  },
  titleRow: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flexShrink: 1, textAlign: 'center' },
});
