export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface Room {
  window: { width: number; height: number };
  insets: { top: number; bottom: number };
  bubble: Box;
  panel: { width: number; height: number };
  isMine: boolean;
}

/** Free space to the edges of the window. */
export const MARGIN = 12;
/** Free space to the bubble, where the arrow stands. */
const GAP = 10;
/** The arrow stays clear of the panel's round corners. */
const ARROW_INSET = 16;

const clamp = (value: number, least: number, most: number) =>
  Math.max(least, Math.min(value, Math.max(least, most)));

/** Where the menu of a message stands, in the window: above its bubble, else where there is more room. */
export function placePopover({ window, insets, bubble, panel, isMine }: Room) {
  const top = Math.max(0, insets.top) + MARGIN;
  const bottom = window.height - Math.max(0, insets.bottom) - MARGIN;
  const above = bubble.y - GAP - panel.height;
  const end = bubble.y + bubble.height;
  const below = end + GAP;
  const fitsBelow = below + panel.height <= bottom;
  const isAbove = above >= top || (!fitsBelow && bottom - end <= bubble.y - top);
  const left = clamp(
    isMine ? bubble.x + bubble.width - panel.width : bubble.x,
    MARGIN,
    window.width - MARGIN - panel.width,
  );
  return {
    isAbove,
    left,
    top: clamp(isAbove ? above : below, top, bottom - panel.height),
    /** The middle of the arrow. */
    arrow: clamp(bubble.x + bubble.width / 2, left + ARROW_INSET, left + panel.width - ARROW_INSET),
  };
}
