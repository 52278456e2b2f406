/** Movement in px that tells a pull from a tap. */
const BEGINS = 6;

interface PullListener {
  /** How far it is drawn down by now, in px. */
  onMove(down: number): void;
  onEnd(): void;
}

/** Detects when a finger or a mouse pulls a list down from its top. Returns a function that stops it. */
export function hearPulls(list: HTMLElement, { onMove, onEnd }: PullListener): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  let start: { x: number; y: number } | undefined;
  let isPulling = false;

  list.addEventListener(
    'pointerdown',
    ({ isPrimary, button, clientX: x, clientY: y, target }) => {
      const isField = (target as Element).closest('input, textarea') !== null;
      start = isPrimary && button === 0 && !isField && list.scrollTop <= 0 ? { x, y } : undefined;
    },
    { signal },
  );
  list.addEventListener(
    'pointermove',
    (event) => {
      if (!start) return;
      const across = Math.abs(event.clientX - start.x);
      const down = event.clientY - start.y;
      if (!isPulling) {
        if (Math.max(across, Math.abs(down)) < BEGINS) return;
        if (down <= across || list.scrollTop > 0) return void (start = undefined);
        isPulling = true;
        // With the pointer captured, releasing the mouse clicks on the list and not on one of its rows.
        list.setPointerCapture(event.pointerId);
        getSelection()?.removeAllRanges();
        // As for a scroll, which releases a pressed row.
        list.dispatchEvent(new Event('scroll'));
      }
      // Scroll views around the list don't move.
      event.stopPropagation();
      onMove(Math.max(0, down));
    },
    { signal },
  );
  const end = () => {
    start = undefined;
    if (!isPulling) return;
    isPulling = false;
    onEnd();
  };
  list.addEventListener('pointerup', end, { signal });
  list.addEventListener('pointercancel', end, { signal });

  const hold = (event: Event) => isPulling && event.cancelable && event.preventDefault();
  // Else the browser scrolls the page itself, and tells no more of the finger.
  list.addEventListener('touchmove', hold, { signal, passive: false });
  list.addEventListener('selectstart', hold, { signal });
  // Else a mouse takes along the picture that it began on, and the list hears no more of it.
  list.addEventListener('dragstart', (event) => start && event.preventDefault(), { signal });
  return () => listening.abort();
}
