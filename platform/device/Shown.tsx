import type { ShownProps } from './Shown.types';

/** The phone takes pages that lie behind another one off the screen by itself. */
export const Shown = ({ children }: ShownProps) => children;
