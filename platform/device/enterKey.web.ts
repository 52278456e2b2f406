import { useEffect, useEffectEvent } from 'react';

/** Hears Enter while a dialog as a whole has the keyboard, and none of its buttons or fields. */
export function useEnterKey(onEnter: () => void): void {
  const enter = useEffectEvent(onEnter);
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      const isMeant = event.key === 'Enter' && !event.repeat;
      if (!isMeant || document.activeElement?.role !== 'dialog') return;
      // The field that gets the keyboard back must not hear the same key.
      event.preventDefault();
      enter();
    };
    // In the capture phase, before the field whose Enter opened the dialog: one press must not count twice.
    document.addEventListener('keydown', hear, { capture: true });
    return () => document.removeEventListener('keydown', hear, { capture: true });
  }, []);
}
