import { useEffect, useRef } from 'react';
import type { ShownProps } from './Shown.types';

/** Whether no usable element has the keyboard. */
const isKeyboardFree = () =>
  document.activeElement === document.body || !!document.activeElement?.closest('[inert]');

/** A browser keeps pages that lie behind another one: they must not take keys or be read aloud. */
export function Shown({ isShown, children }: ShownProps) {
  const last = useRef<HTMLElement>(null);
  useEffect(() => {
    if (isShown && isKeyboardFree()) last.current?.focus({ preventScroll: true });
  }, [isShown]);
  return (
    <div
      inert={!isShown}
      // Users of a keyboard find the focus where they left it. After a touch there is none to restore, and a field
      // would open the keyboard.
      onFocus={({ target, currentTarget }) => {
        const isPlace = target.matches(':focus-visible') && !target.matches('input, textarea');
        last.current = isPlace && currentTarget.contains(target) ? target : null;
      }}
      style={{ display: 'contents' }}
    >
      {children}
    </div>
  );
}
