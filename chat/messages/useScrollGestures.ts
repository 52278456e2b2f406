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

/** Detects when the user starts and stops moving the list, by finger, fling, wheel, keys or scroll bar. */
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
       * For the container of the list: one turn of a wheel may lead from the end to the very top before the list
       * notices, and would not count as the user's. Further turns at the top let the list rest.
       */
      around: {
        onWheel: ({ deltaY }: { deltaY: number }) =>
          deltaY < 0 && listener.getMode() === 'FOLLOW_LATEST' && move(),
      },
      props: {
        onUserScroll: move,
        // On the phone a native drag cancels the touch, so the drag events are used there.
        ...(Platform.OS === 'web'
          ? { onTouchStart: touch(true), onTouchEnd: touch(false), onTouchCancel: touch(false) }
          : { onScrollBeginDrag: touch(true), onScrollEndDrag: touch(false) }),
      },
    };
  });
  return gestures;
}
