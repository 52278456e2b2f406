import { blockSecondTap, shield } from './secondTap.web';

interface OpenLayer {
  element: HTMLElement;
  back: () => void;
}

const open: OpenLayer[] = [];

/** Only the topmost layer takes touches and keys, and is read aloud. */
function settle(): void {
  const top = open.at(-1)?.element;
  for (const child of document.body.children) {
    if (!(child instanceof HTMLElement) || child === shield) continue;
    child.inert = top ? child !== top : child.dataset.layer === 'leaving';
  }
  blockSecondTap();
}

/** The element that had the keyboard before a layer opened, and gets it back. */
const openers = new WeakMap<HTMLElement, Element | null>();

export function createLayer(): HTMLElement {
  const element = document.createElement('div');
  element.role = 'dialog';
  element.ariaModal = 'true';
  element.tabIndex = -1;
  element.style.cssText = 'position:fixed;inset:0;display:flex;flex-direction:column;outline:none';
  return element;
}

export function placeLayer(element: HTMLElement): () => void {
  openers.set(element, document.activeElement);
  document.body.append(element);
  return () => element.remove();
}

/** Names a layer by its heading, which may change while it is open: alerts take turns in one layer. */
function nameByHeading(element: HTMLElement): () => void {
  const name = () => {
    element.ariaLabel = element.querySelector('[role=heading]')?.textContent ?? null;
  };
  name();
  const changes = new MutationObserver(name);
  changes.observe(element, { childList: true, characterData: true, subtree: true });
  return () => changes.disconnect();
}

/** Puts the layer above all others. Returns a function that releases it. */
export function raiseLayer(element: HTMLElement, back: () => void): () => void {
  const layer = { element, back };
  open.push(layer);
  element.dataset.layer = 'open';
  if (element !== document.body.lastElementChild) document.body.append(element);
  const stopNaming = nameByHeading(element);
  settle();
  // A field that asked for the keyboard keeps it.
  if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
  return () => {
    open.splice(open.indexOf(layer), 1);
    stopNaming();
    element.dataset.layer = 'leaving';
    const hadKeyboard = element.contains(document.activeElement);
    settle();
    const opener = openers.get(element);
    if (hadKeyboard && opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  };
}

/** The open panels inside a page, the newest last. */
const panels: (() => void)[] = [];

/**
 * Registers an open panel: one step back closes it before it leaves the page. Returns a function that unregisters
 * it.
 */
export function closeOnBack(close: () => void): () => void {
  panels.push(close);
  return () => void panels.splice(panels.indexOf(close), 1);
}

/** One step back closes the topmost layer, else the newest panel; false where there is none. */
export function leaveTopLayer(): boolean {
  const back = open.at(-1)?.back ?? panels.at(-1);
  back?.();
  return back !== undefined;
}

export function leaveOnEscape(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return;
  if (leaveTopLayer()) event.preventDefault();
}
