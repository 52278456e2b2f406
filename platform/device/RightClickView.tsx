import { View } from 'react-native';
import type { RightClickViewProps } from './RightClickView.types';

/** A phone has no second button. */
export function RightClickView({ onRightClick: _none, ...props }: RightClickViewProps) {
  return <View {...props} />;
}
