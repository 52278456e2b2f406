import { useEffect, type RefObject } from 'react';

/** Typing without a focused field goes into this one, after its present text. */
export function useTypeToFocus(field: RefObject<unknown>): void {
  useEffect(() => {
    const hear = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
      const element = field.current;
      const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;
      const isTaken = document.activeElement?.matches('input, textarea, iframe');
      if (!isLetter || isTaken || !(element instanceof HTMLElement)) return;
      // Not from below another page or a dialog.
      if (!element.closest('[inert]')) element.focus();
    };
    document.addEventListener('keydown', hear);
    return () => document.removeEventListener('keydown', hear);
  }, [field]);
  useEffect(() => {
    const element = field.current;
    if (!(element instanceof HTMLTextAreaElement)) return undefined;
    // Browsers begin in front of a text that was there before the field.
    const goToEnd = () => element.setSelectionRange(element.value.length, element.value.length);
    element.addEventListener('focus', goToEnd, { once: true });
    return () => element.removeEventListener('focus', goToEnd);
  }, [field]);
}
