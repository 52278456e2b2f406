import { useEffectEvent, useInsertionEffect, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import type { LayerProps } from './Layer.types';
import { createLayer, leaveOnEscape, placeLayer, raiseLayer } from './layerStack.web';

// Before the fields, which keep their keys to themselves.
document.addEventListener('keydown', leaveOnEscape, { capture: true });

/** An element over everything else; the newest one lies on top. */
export function Layer({ isLeaving, onBack, children }: LayerProps) {
  const [element] = useState(createLayer);
  const back = useEffectEvent(onBack);
  // It stands in the page before its content is ready: a field can take the keyboard only there.
  useInsertionEffect(() => placeLayer(element), [element]);
  useLayoutEffect(() => {
    if (!isLeaving) return raiseLayer(element, () => back());
  }, [element, isLeaving]);
  return createPortal(children, element);
}
