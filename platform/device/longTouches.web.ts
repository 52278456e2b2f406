const LONG_MS = 400;

/** The element that a click there would press. */
const pressable = (element: Element | null) => element?.closest('[tabindex]') ?? null;

/**
 * After a long touch some browsers click on the element that is now under the finger, such as an action of the held row
 * or a button of the sheet that it opened. This stops that click.
 */
export function keepLongTouches(): void {
  let begun = 0;
  document.addEventListener('touchstart', () => (begun = Date.now()), true);
  document.addEventListener(
    'touchend',
    (event) => {
      const [touch] = event.changedTouches;
      if (!touch || Date.now() - begun < LONG_MS) return;
      const below = document.elementFromPoint(touch.clientX, touch.clientY);
      const touched = touch.target as Element;
      if (touched.isConnected && pressable(touched) !== pressable(below)) event.preventDefault();
    },
    { capture: true, passive: false },
  );
}
