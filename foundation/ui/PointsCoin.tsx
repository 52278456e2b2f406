import { Image, type ImageStyle } from 'expo-image';
import type { StyleProp } from 'react-native';
import coin from '@/assets/task-center/points-coin.svg';

interface PointsCoinProps {
  size: number;
  style?: StyleProp<ImageStyle>;
}

export function PointsCoin({ size, style }: PointsCoinProps) {
  return <Image aria-hidden source={coin} style={[{ width: size, height: size }, style]} />;
}
