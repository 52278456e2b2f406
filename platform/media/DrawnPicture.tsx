import { Image } from 'react-native';
import type { DrawnPictureProps } from './DrawnPicture.types';

/** Kept in memory, not by the graphics: only so can a view be captured with its pictures. */
export function DrawnPicture({ uri, style, onLoad }: DrawnPictureProps) {
  return <Image source={{ uri }} style={style} onLoad={onLoad} />;
}
