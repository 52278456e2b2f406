import { scanFromURLAsync } from 'expo-camera';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { nativeMethod } from '@/platform/config/nativeMethods';

const LIMIT_MS = 12_000;
/** Pixels; enough for a code that fills a tenth of a photo. */
const LONGEST_SIDE = 3000;

async function read(uri: string): Promise<string | null> {
  const [found] = await scanFromURLAsync(uri, ['qr']);
  return found?.data || null;
}

/** The reader knows dark codes on light ground alone: the others are shown to it inverted. */
async function readBoth(uri: string): Promise<string | null> {
  const redraw = nativeMethod('redrawPicture');
  const smaller = await redraw?.(uri, LONGEST_SIDE, 1, false);
  const text = await read(smaller?.uri ?? uri);
  if (text) return text;
  const inverted = await redraw?.(uri, LONGEST_SIDE, 1, true);
  return inverted ? read(inverted.uri) : null;
}

/** The text of the QR code in a picture; null when none can be read. */
export const decodeQrFromAlbumSelection = (uri: string): Promise<string | null> =>
  withTimeout(readBoth(uri), LIMIT_MS).catch(() => null);
