import type { ReactNode } from 'react';

export interface LayerProps {
  /** It still fades out, while what lies below takes touches and keys again. */
  isLeaving: boolean;
  /** The system's back action, and Escape on a keyboard. */
  onBack: () => void;
  children: ReactNode;
}
