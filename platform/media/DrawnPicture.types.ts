import type { ImageStyle } from 'react-native';

export interface DrawnPictureProps {
  uri: string;
  /** With its size. */
  style: ImageStyle;
  onLoad?: () => void;
}
