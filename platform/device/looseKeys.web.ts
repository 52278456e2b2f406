import { useEffect, type RefObject } from 'react';

/** Whoever begins to type without having touched a field means this one. */
export function useLooseKeys(field: RefObject<unknown>): void {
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
}
