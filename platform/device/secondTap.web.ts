const DOUBLE_TAP_MS = 350;
const lastTap = { x: 0, y: 0, at: -DOUBLE_TAP_MS };
/** A layer has come or gone since the last tap. */
let hasChanged = false;
let isSecondTap = false;
document.addEventListener(
  'pointerdown',
  ({ clientX, clientY, timeStamp }) => {
    const isNear = Math.hypot(clientX - lastTap.x, clientY - lastTap.y) < 22;
    isSecondTap = hasChanged && isNear && timeStamp - lastTap.at < DOUBLE_TAP_MS;
  },
  { capture: true },
);
document.addEventListener(
  'pointerup',
  ({ clientX, clientY, timeStamp }) => {
    hasChanged = false;
    Object.assign(lastTap, { x: clientX, y: clientY, at: timeStamp });
  },
  { capture: true },
);
// A busy phone hears of the second tap only after the shield has gone; its time tells what it was.
document.addEventListener(
  'click',
  (event) => {
    if (isSecondTap && event.detail > 0) event.stopPropagation();
    isSecondTap = false;
  },
  { capture: true },
);

/** Lies over the place of the first tap until the second one has passed. */
export const shield = document.createElement('div');
shield.style.cssText = 'position:fixed;z-index:1;width:44px;height:44px;margin:-22px';
// Keeps the focus in its text field, and so the keyboard open.
shield.addEventListener('mousedown', (event) => event.preventDefault());
let lowering: ReturnType<typeof setTimeout> | undefined;

/** Blocks a second tap at the same place: it was meant for the closed layer, not for the page below it. */
export function blockSecondTap(): void {
  hasChanged = true;
  const left = lastTap.at + DOUBLE_TAP_MS - performance.now();
  if (left <= 0) return;
  shield.style.left = `${lastTap.x}px`;
  shield.style.top = `${lastTap.y}px`;
  document.body.prepend(shield);
  clearTimeout(lowering);
  lowering = setTimeout(() => shield.remove(), left);
}
