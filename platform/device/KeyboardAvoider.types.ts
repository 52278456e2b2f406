import type { ReactNode } from 'react';

export interface KeyboardAvoiderProps {
  /** Space that the content leaves free at its end: the keyboard may lie over it. */
  spare?: number;
  children: ReactNode;
}
