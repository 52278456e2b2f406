import { useEffect, useRef } from 'react';
import type { ShownProps } from './Shown.types';

/** Whether the keyboard belongs to nothing that can be used. */
const isKeyboardFree = () =>
  document.activeElement === document.body || !!document.activeElement?.closest('[inert]');

/** A browser keeps pages that lie behind another one: they must take no keys and not be read aloud. */
export function Shown({ isShown, children }: ShownProps) {
  const last = useRef<HTMLElement>(null);
  useEffect(() => {
    if (isShown && isKeyboardFree()) last.current?.focus({ preventScroll: true });
  }, [isShown]);
  return (
    <div
      inert={!isShown}
      // Whoever goes by keys finds themselves where they left; a finger needs no such place, nor a field its keyboard.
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
