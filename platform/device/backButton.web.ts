import { leaveTopLayer } from './layerStack.web';

/**
 * Lets the browser's back button do what a phone's does: it closes what lies on
 * top, else goes one step back inside the app, and leaves it only where `goBack` says that there is
 * nothing behind. Gives the way to stop.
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
