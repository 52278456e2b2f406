import { decodeQR } from 'qr/decode.js';

const LONGEST_SIDE = 1200;
const CROP = 0.72;

/** The text of the code in a part of a picture, drawn no larger than `longest`; null when there is none. */
function read(source: ImageBitmap | HTMLVideoElement, area: DOMRect, longest: number) {
  const scale = Math.min(1, longest / Math.max(area.width, area.height));
  const [width, height] = [Math.round(area.width * scale), Math.round(area.height * scale)];
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!context) return null;
  context.drawImage(source, area.x, area.y, area.width, area.height, 0, 0, width, height);
  try {
    return decodeQR(context.getImageData(0, 0, width, height)) || null;
  } catch {
    return null;
  }
}

/** Reads the code in the present frame of a running video. */
export function decodeQrFromFrame(video: HTMLVideoElement): string | null {
  const { videoWidth: width, videoHeight: height } = video;
  return width > 0 ? read(video, new DOMRect(0, 0, width, height), 800) : null;
}

export async function decodeQrFromAlbumSelection(uri: string): Promise<string | null> {
  const picture = await createImageBitmap(await (await fetch(uri)).blob());
  const { width, height } = picture;
  const side = CROP * Math.min(width, height);
  const whole = new DOMRect(0, 0, width, height);
  const centre = new DOMRect((width - side) / 2, (height - side) / 2, side, side);
  return read(picture, whole, LONGEST_SIDE) ?? read(picture, centre, LONGEST_SIDE);
}
