import { leaveTopLayer } from './layerStack.web';

/**
 * Lets the browser's back button work as a phone's: it closes the top layer, else goes one step back inside the app,
 * and leaves the app only when `goBack` returns false. Returns a function that stops it.
 */
export function onBackButton(goBack: () => boolean): () => void {
  // The button leaves this entry, and is given a new one for its next press.
  const catchNext = () => window.history.pushState('vorna', '');
  const onPop = () => {
    if (leaveTopLayer() || goBack()) catchNext();
    else window.history.back();
  };
  catchNext();
  window.addEventListener('popstate', onPop);
  return () => window.removeEventListener('popstate', onPop);
}
