import { useEffectEvent, useInsertionEffect, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import type { LayerProps } from './Layer.types';
import { createLayer, leaveOnEscape, placeLayer, raiseLayer } from './layerStack.web';

// In the capture phase, since text fields stop the event.
document.addEventListener('keydown', leaveOnEscape, { capture: true });

/** An element over everything else; the newest one lies on top. */
export function Layer({ isLeaving, onBack, children }: LayerProps) {
  const [element] = useState(createLayer);
  const back = useEffectEvent(onBack);
  // Added to the page before its content is ready: only then can a field take the keyboard.
  useInsertionEffect(() => placeLayer(element), [element]);
  useLayoutEffect(() => {
    if (!isLeaving) return raiseLayer(element, () => back());
  }, [element, isLeaving]);
  return createPortal(children, element);
}
