import { useLayoutEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { Easing, useSharedValue, withTiming, type SharedValue } from 'react-native-reanimated';
import {
  doubleTapped,
  frameOf,
  isZoomed,
  pageAfterSwipe,
  pinched,
  WHOLE,
  withinPage,
  type Size,
  type Transform,
} from './previewImageFrame';

const ZOOM_MS = 180;
const TURN_MS = 240;
const DOUBLE_TAP_MS = 260;
const LONG_PRESS_MS = 450;
const TOUCH_SLOP = 8;
/** Beyond the first and the last picture the finger pulls against something. */
const RESISTANCE = 0.3;

const easing = Easing.out(Easing.cubic);

interface PictureGestures {
  page: Size;
  index: number;
  count: number;
  /** Of the picture in view. */
  picture: Size;
  onTurn(index: number): void;
  onTurning(): void;
  onTap(): void;
  onLongPress(): void;
}

/** Animated values of the picture in view, and how far the row of pages has moved, in pages. */
export interface PictureMotion {
  scale: SharedValue<number>;
  x: SharedValue<number>;
  y: SharedValue<number>;
  place: SharedValue<number>;
}

/** One finger swipes between the pages or moves a zoomed picture; two fingers and double taps zoom. */
export function usePictureGestures(wanted: PictureGestures) {
  const { index, page } = wanted;
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const place = useSharedValue(index);
  const [gestures] = useState(() => createGestures(wanted, { scale, x, y, place }));
  useLayoutEffect(() => gestures.follow(wanted));
  // Each picture begins whole.
  useLayoutEffect(() => gestures.reset(), [gestures, index, page]);
  return { motion: { scale, x, y, place }, gesture: gestures.all };
}

function createGestures(initially: PictureGestures, { scale, x, y, place }: PictureMotion) {
  // An object, since gesture callbacks get copies of plain variables and wouldn't see them change.
  const held = {
    now: initially,
    /** As the picture lies now, and as it lay when the fingers came. */
    transform: WHOLE,
    start: WHOLE,
    from: { x: 0, y: 0 },
    isTurning: false,
  };
  const show = (next: Transform, duration = 0) => {
    held.transform = next;
    const to = (value: number) => (duration > 0 ? withTiming(value, { duration, easing }) : value);
    scale.set(to(next.scale));
    x.set(to(next.x));
    y.set(to(next.y));
  };
  const frame = () => frameOf(held.now.picture, held.now.page);

  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .onStart(({ focalX, focalY }) => {
      held.start = held.transform;
      held.from = { x: focalX, y: focalY };
    })
    .onUpdate(({ scale: by, focalX, focalY, numberOfPointers }) => {
      // The last finger to leave pulls the middle towards itself.
      if (numberOfPointers < 2) return;
      const to = { x: focalX, y: focalY };
      show(pinched(held.start, { by, from: held.from, to }, frame(), held.now.page));
    });

  const pan = Gesture.Pan()
    .runOnJS(true)
    .maxPointers(1)
    .minDistance(TOUCH_SLOP)
    .onStart(() => {
      held.start = held.transform;
      held.isTurning = !isZoomed(held.start) && held.now.count > 1;
      if (held.isTurning) held.now.onTurning();
    })
    .onUpdate(({ translationX, translationY }) => {
      const { page, index, count } = held.now;
      if (held.isTurning) {
        const isOutside =
          (index === 0 && translationX > 0) || (index === count - 1 && translationX < 0);
        place.set(index - (translationX * (isOutside ? RESISTANCE : 1)) / page.width);
      } else {
        const moved = {
          ...held.start,
          x: held.start.x + translationX,
          y: held.start.y + translationY,
        };
        show(withinPage(moved, frame(), page));
      }
    })
    .onEnd(({ translationX, velocityX }) => {
      if (!held.isTurning) return;
      held.isTurning = false;
      const { page, index, count, onTurn } = held.now;
      const swipe = { moved: translationX, velocity: velocityX };
      const next = pageAfterSwipe(index, swipe, page.width, count);
      place.set(withTiming(next, { duration: TURN_MS, easing }));
      onTurn(next);
    });

  const doubleTap = Gesture.Tap()
    .runOnJS(true)
    .numberOfTaps(2)
    .maxDelay(DOUBLE_TAP_MS)
    .maxDistance(TOUCH_SLOP * 3)
    .onEnd((touch, isTapped) => {
      if (!isTapped) return;
      const { page } = held.now;
      show(doubleTapped(held.transform, touch, frame(), page), ZOOM_MS);
    });
  const tap = Gesture.Tap()
    .runOnJS(true)
    .maxDistance(TOUCH_SLOP)
    .maxDuration(LONG_PRESS_MS)
    .onEnd((_touch, isTapped) => {
      if (isTapped) held.now.onTap();
    });
  const hold = Gesture.LongPress()
    .runOnJS(true)
    .minDuration(LONG_PRESS_MS)
    .maxDistance(TOUCH_SLOP)
    .onStart(() => held.now.onLongPress());

  return {
    all: Gesture.Race(Gesture.Simultaneous(pinch, pan), hold, Gesture.Exclusive(doubleTap, tap)),
    follow(wanted: PictureGestures) {
      held.now = wanted;
    },
    reset: () => show(WHOLE),
  };
}
