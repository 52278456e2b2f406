import { scanFromURLAsync } from 'expo-camera';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { deviceFiles } from '@/platform/files/deviceFiles';

const LIMIT_MS = 12_000;
/** For the first reader, so that one that never answers leaves time for the second. */
const FIRST_LIMIT_MS = 5000;
/** Pixels; enough for a code that fills a tenth of a photo. */
const LONGEST_SIDE = 3000;
/** The same for the second reader, which is slower. */
const LONGEST_SIDE_OF_PIXELS = 1200;
/** Of the shorter side. */
const CENTRE = 0.72;

async function read(uri: string): Promise<string | null> {
  const [found] = await withTimeout(scanFromURLAsync(uri, ['qr']), FIRST_LIMIT_MS);
  return found?.data || null;
}

type Draw = (
  longest: number,
  isInverted: boolean,
  centre?: number | null,
) => Promise<{ uri: string; width: number; height: number } | null>;

/**
 * The reader knows dark codes on light ground alone: the others are shown to it inverted. Then it looks at the middle
 * again, where it sees smaller codes.
 */
async function readPicture(uri: string, draw: Draw): Promise<string | null> {
  const smaller = await draw(LONGEST_SIDE, false);
  const text = await read(smaller?.uri ?? uri);
  if (text) return text;
  for (const centre of [null, CENTRE]) {
    for (const isInverted of centre ? [false, true] : [true]) {
      const drawn = await draw(LONGEST_SIDE, isInverted, centre);
      const found = drawn && (await read(drawn.uri));
      if (found) return found;
    }
  }
  return null;
}

/** Finds worn and bent codes that the first reader misses, dark and light ones alike. */
async function readPixels(draw: Draw): Promise<string | null> {
  const pixelsOf = nativeMethod('pixelsOf');
  if (!pixelsOf) return null;
  const { decodeQR } = await import('qr/decode.js');
  for (const centre of [null, CENTRE]) {
    // Only what is inverted is drawn in any case.
    const drawn = await draw(LONGEST_SIDE_OF_PIXELS, true, centre);
    if (!drawn) continue;
    const { uri, width, height } = drawn;
    const data = await pixelsOf(uri);
    try {
      const text = decodeQR({ width, height, data });
      if (text) return text;
    } catch {
      // It throws where it finds no code.
    }
  }
  return null;
}

async function readWithBoth(uri: string): Promise<string | null> {
  const redraw = nativeMethod('redrawPicture');
  if (!redraw) return read(uri);
  // The picker gives out copies, which nobody needs afterwards either.
  const files = uri.startsWith(deviceFiles.cacheFolder) ? [uri] : [];
  const draw: Draw = async (longest, isInverted, centre) => {
    const drawn = await redraw(uri, longest, 1, isInverted, centre);
    if (drawn) files.push(drawn.uri);
    return drawn;
  };
  try {
    // The first reader fails on phones that lack it.
    return (await readPicture(uri, draw).catch(() => null)) ?? (await readPixels(draw));
  } finally {
    for (const file of files) {
      deviceFiles
        .remove(file)
        .catch((error: unknown) => console.warn('[scan] picture not deleted', error));
    }
  }
}

/** The text of the QR code in a picture; null when none can be read. */
export const decodeQrFromAlbumSelection = (uri: string): Promise<string | null> =>
  withTimeout(readWithBoth(uri), LIMIT_MS).catch(() => null);
