import type { ViewProps } from 'react-native';

export interface RightClickViewProps extends ViewProps {
  /** The action of a long press on a phone. */
  onRightClick: () => void;
}
