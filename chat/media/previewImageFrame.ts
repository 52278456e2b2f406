export interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

/** The picture's centre lies this far from the middle of its page; `scale` is at least 1. */
export interface Transform extends Point {
  scale: number;
}

/** A picture as it lies on its page unzoomed, and how far it can grow. */
export interface PreviewImageFrame extends Size {
  /** The scale at which one pixel of the picture covers one point. */
  oneToOneScale: number;
  maxScale: number;
}

export const WHOLE: Transform = { scale: 1, x: 0, y: 0 };

/** Kept free above and below a picture. */
const MARGIN = 120;
const LEAST_ZOOM = 3;
const CLOSEST = 5;
const DOUBLE_TAP_SHARE = 0.5;

const between = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value));

export const isZoomed = ({ scale }: Transform): boolean => scale > 1.02;

/** The unzoomed picture: as a whole, and never larger than its own size. */
export function frameOf({ width, height }: Size, page: Size): PreviewImageFrame {
  const room = Math.max(1, page.height - MARGIN);
  if (!(width > 0) || !(height > 0)) {
    return { width: page.width, height: 0.6 * room, oneToOneScale: 1.8, maxScale: LEAST_ZOOM };
  }
  const fit = Math.min(page.width / width, room / height, 1);
  const oneToOneScale = between(1 / fit, 1, CLOSEST);
  return {
    width: width * fit,
    height: height * fit,
    oneToOneScale,
    maxScale: Math.max(oneToOneScale, LEAST_ZOOM),
  };
}

/** No edge of a zoomed picture comes further in than the edge of its page. */
export function withinPage(
  { scale, x, y }: Transform,
  frame: PreviewImageFrame,
  page: Size,
): Transform {
  const reach = (side: number, room: number) => Math.max(0, (side * scale - room) / 2);
  const [right, down] = [reach(frame.width, page.width), reach(frame.height, page.height)];
  return { scale, x: between(x, -right, right), y: between(y, -down, down) };
}

/** Scales a picture so that the point at `from` moves to `to`, both measured from the page's upper left corner. */
function scaledTo(
  start: Transform,
  scale: number,
  from: Point,
  to: Point,
  frame: PreviewImageFrame,
  page: Size,
): Transform {
  const ratio = scale / start.scale;
  const move = (was: number, is: number, side: number, offset: number) =>
    is - side / 2 - (was - side / 2 - offset) * ratio;
  const x = move(from.x, to.x, page.width, start.x);
  const y = move(from.y, to.y, page.height, start.y);
  return withinPage({ scale, x, y }, frame, page);
}

/** The point under the fingers stays under them. */
export function pinched(
  start: Transform,
  { by, from, to }: { by: number; from: Point; to: Point },
  frame: PreviewImageFrame,
  page: Size,
): Transform {
  return scaledTo(start, between(start.scale * by, 1, frame.maxScale), from, to, frame, page);
}

/** Zooms into the point that was tapped, or back out. */
export function doubleTapped(
  current: Transform,
  point: Point,
  frame: PreviewImageFrame,
  page: Size,
): Transform {
  if (isZoomed(current)) return WHOLE;
  const scale = Math.max(frame.oneToOneScale, frame.maxScale * DOUBLE_TAP_SHARE);
  return scaledTo(current, scale, point, point, frame, page);
}

const FAST_PX_PER_S = 400;

/** The page that a swipe ends on: the next one after half a page, or after a quick flick. */
export function pageAfterSwipe(
  index: number,
  { moved, velocity }: { moved: number; velocity: number },
  width: number,
  count: number,
): number {
  const isFar = Math.abs(moved) > width / 2;
  const isFast = Math.abs(velocity) > FAST_PX_PER_S && Math.sign(velocity) === Math.sign(moved);
  return between(isFar || isFast ? index - Math.sign(moved) : index, 0, count - 1);
}
