import { shareAsync } from 'expo-sharing';
import type { ShareFile } from './share.types';

export const shareFile: ShareFile = (uri, options) =>
  shareAsync(uri.startsWith('/') ? `file://${uri}` : uri, options);
