import { Image, type ImageProps } from 'expo-image';
import { useEffect, useState } from 'react';
import { onNetworkChange } from '@/platform/device/network';

interface RemoteImageProps extends Omit<ImageProps, 'source' | 'recyclingKey' | 'onError'> {
  source: string;
  /** Shows while the picture can't be loaded. */
  standIn?: string;
}

/** A picture from a server; one that could not be loaded is tried again when the network has changed. */
export function RemoteImage({ source, standIn, ...props }: RemoteImageProps) {
  // Kept by address: a row that shows something else next tries its picture.
  const [failed, setFailed] = useState<string>();
  const isFailed = failed === source;
  useEffect(() => (isFailed ? onNetworkChange(() => setFailed(undefined)) : undefined), [isFailed]);
  return (
    <Image
      {...props}
      // The stand-in may have the same address, and would not be fetched anew.
      key={isFailed ? 'standIn' : 'picture'}
      source={isFailed ? standIn : source}
      recyclingKey={source}
      onError={() => setFailed(source)}
    />
  );
}
