import type { ReactNode } from 'react';

export interface LayerProps {
  /** The layer is fading out, while the page below takes touches and keys again. */
  isLeaving: boolean;
  /** The system's back action, and Escape on a keyboard. */
  onBack: () => void;
  children: ReactNode;
}
