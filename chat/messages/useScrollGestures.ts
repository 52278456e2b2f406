import { useState } from 'react';
import { Platform } from 'react-native';
import type { ChatScrollMode } from './scrollMode';

/** Without a finger on it and without a scroll event for this long, the list is at rest. */
const REST_MS = 100;

interface GestureListener {
  getMode(): ChatScrollMode;
  onGestureBegan(): void;
  onGestureEnded(): void;
}

/** Beginning and end of what the user does to the list: finger, fling, wheel, keys and scroll bar. */
export function useScrollGestures(listener: GestureListener) {
  const [gestures] = useState(() => {
    let isTouched = false;
    let isMoved = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const rest = () => {
      clearTimeout(timer);
      if (!isMoved || isTouched) return;
      timer = setTimeout(() => {
        isMoved = false;
        listener.onGestureEnded();
      }, REST_MS);
    };
    const touch = (now: boolean) => () => {
      isTouched = now;
      rest();
    };
    const move = () => {
      if (!isMoved) listener.onGestureBegan();
      isMoved = true;
      rest();
    };
    return {
      onScrolled: rest,
      /**
       * For what lies around the list: one turn of a wheel may have led from the end to the very top before
       * the list looks, which then takes nobody for its cause. Further turns up there let the list rest.
       */
      around: {
        onWheel: ({ deltaY }: { deltaY: number }) =>
          deltaY < 0 && listener.getMode() === 'FOLLOW_LATEST' && move(),
      },
      props: {
        onUserScroll: move,
        // On the phone a native drag cancels the touch; there the drag itself tells.
        ...(Platform.OS === 'web'
          ? { onTouchStart: touch(true), onTouchEnd: touch(false), onTouchCancel: touch(false) }
          : { onScrollBeginDrag: touch(true), onScrollEndDrag: touch(false) }),
      },
    };
  });
  return gestures;
}
