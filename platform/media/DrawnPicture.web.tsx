import { Image } from 'expo-image';
import type { DrawnPictureProps } from './DrawnPicture.types';

export function DrawnPicture({ uri, style, onLoad }: DrawnPictureProps) {
  return <Image aria-hidden source={uri} contentFit="cover" style={style} onLoad={onLoad} />;
}
