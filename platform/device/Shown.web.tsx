import type { ShownProps } from './Shown.types';

/** A browser keeps pages that lie behind another one: they must take no keys and not be read aloud. */
export const Shown = ({ isShown, children }: ShownProps) => (
  <div inert={!isShown} style={{ display: 'contents' }}>
    {children}
  </div>
);
