import { View } from 'react-native';
import type { RightClickViewProps } from './RightClickView.types';

/** Phones have no right click. */
export function RightClickView({ onRightClick: _none, ...props }: RightClickViewProps) {
  return <View {...props} />;
}
