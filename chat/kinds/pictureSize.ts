import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';

export interface Size {
  width: number;
  height: number;
}

const LONGEST = 240;
const SHORTEST = 44;
/** The side of a picture of unknown size. */
const UNKNOWN = 160;

const isKnown = ({ width, height }: Size) => width > 0 && height > 0;

/** The box of a picture in a chat: the picture's own shape, within limits. */
export function computeSkeletonSize({ width, height }: Size, longest = LONGEST): Size {
  const scale = Math.min(1, longest / Math.max(width, height));
  const fit = (side: number) =>
    Math.min(longest, Math.max(Math.min(SHORTEST, longest), Math.round(side * scale)));
  return { width: fit(width), height: fit(height) };
}

/** The same box as a style; a narrow phone draws it smaller, so that the status stays beside it. */
export function pictureBox(size: Size) {
  const { width, height } = computeSkeletonSize(size);
  return { width, maxWidth: '100%', aspectRatio: width / height } as const;
}

/** Messages that were drawn before their picture was measured. */
const unmeasured = new Set<string>();

/**
 * The picture's size from the message, else as measured when it was sent from here. A picture that was drawn without
 * either keeps its box, so that nothing moves under the reader.
 */
export function mediaSize(messageID: string, url: string, given: Size): Size {
  const fallback = { width: UNKNOWN, height: UNKNOWN };
  if (unmeasured.has(messageID)) return fallback;
  if (isKnown(given)) return given;
  const { width = 0, height = 0 } =
    TUIStore.getData(StoreName.CUSTOM, 'localImageAndVideoInfo')?.get(url) ?? {};
  if (isKnown({ width, height })) return { width, height };
  unmeasured.add(messageID);
  return fallback;
}
