import { scanFromURLAsync } from 'expo-camera';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { nativeMethod } from '@/platform/config/nativeMethods';

const LIMIT_MS = 12_000;
/** Pixels; enough for a code that fills a tenth of a photo. */
const LONGEST_SIDE = 3000;
/** Of the shorter side. */
const CENTRE = 0.72;

async function read(uri: string): Promise<string | null> {
  const [found] = await scanFromURLAsync(uri, ['qr']);
  return found?.data || null;
}

/**
 * The reader knows dark codes on light ground alone: the others are shown to it inverted. Then it looks at the middle
 * again, where it sees smaller codes.
 */
async function readPicture(uri: string): Promise<string | null> {
  const redraw = nativeMethod('redrawPicture');
  const smaller = await redraw?.(uri, LONGEST_SIDE, 1, false);
  const text = await read(smaller?.uri ?? uri);
  if (text || !redraw) return text;
  for (const centre of [null, CENTRE]) {
    for (const isInverted of centre ? [false, true] : [true]) {
      const drawn = await redraw(uri, LONGEST_SIDE, 1, isInverted, centre);
      const found = drawn && (await read(drawn.uri));
      if (found) return found;
    }
  }
  return null;
}

/** The text of the QR code in a picture; null when none can be read. */
export const decodeQrFromAlbumSelection = (uri: string): Promise<string | null> =>
  withTimeout(readPicture(uri), LIMIT_MS).catch(() => null);
