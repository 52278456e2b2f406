import { nativeMethod } from '@/platform/config/nativeMethods';
import type { ShareImage } from './share.types';

export const shareImage: ShareImage = async (uri, { dialogTitle, mimeType = 'image/png' }) => {
  const share = nativeMethod('shareImage');
  if (!share) throw new Error('Android shareImage native module unavailable');
  await share(uri.replace(/^file:\/\//, ''), dialogTitle ?? null, mimeType);
};
