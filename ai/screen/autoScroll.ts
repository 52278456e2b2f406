import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
} from 'react-native';

/** A reader this near to the end follows new text, in px. */
const NEAR = 96;
/** As long as a list takes to glide to its end. */
const GLIDE_MS = 600;

/** Keeps the end of a list in sight while it grows, unless its reader has gone back up. */
export function createAutoScroll() {
  let list: ScrollView | null = null;
  let height = 0;
  let follows = true;
  let glidesUntil = 0;
  let isHeld = false;
  const followBottom = () => {
    if (follows && !isHeld) list?.scrollToEnd({ animated: Date.now() < glidesUntil });
  };
  return {
    attach(next: ScrollView | null) {
      // A new chat opens at its end, even if a question was being edited in the last one.
      if (next && next !== list) {
        follows = true;
        isHeld = false;
      }
      list = next;
    },
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const { contentSize, layoutMeasurement, contentOffset } = nativeEvent;
      const left = contentSize.height - layoutMeasurement.height - contentOffset.y;
      if (left <= NEAR || Date.now() >= glidesUntil) follows = left <= NEAR;
    },
    onLayout({ nativeEvent }: LayoutChangeEvent) {
      height = nativeEvent.layout.height;
      followBottom();
    },
    onContentSizeChange: followBottom,
    /** Scrolls to the end after a question was sent, where the answer comes. */
    goToEnd() {
      follows = true;
      glidesUntil = Date.now() + GLIDE_MS;
      requestAnimationFrame(followBottom);
    },
    /** Stops following while a question in the list is being edited. */
    hold: (next: boolean) => void (isHeld = next),
    /** Brings a place of the list to the upper quarter of the screen. */
    show: (top: number) => list?.scrollTo({ y: Math.max(0, top - height / 4), animated: true }),
  };
}
