import type { ViewProps } from 'react-native';

export interface RightClickViewProps extends ViewProps {
  /** What a long press does here. */
  onRightClick: () => void;
}
