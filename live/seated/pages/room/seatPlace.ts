import type { SeatInfo } from '@/platform/liveRooms/records';

export interface Size {
  width: number;
  height: number;
}
export interface Place extends Size {
  left: number;
  top: number;
}

interface Layout {
  isAlone: boolean;
  /** The room's canvas, in whose units it places its seats. */
  canvas: { w: number; h: number } | null;
  page: Size;
  /** Of the page, where the phone's own bar lies over it. */
  barHeight: number;
}

/**
 * The place of a seat on the page. A single one fills it; several stand as the room has laid them out, which leaves the
 * top and the bottom free for texts.
 */
export function seatPlace({ region }: Pick<SeatInfo, 'region'>, layout: Layout): Place {
  const { isAlone, canvas, page, barHeight } = layout;
  if (isAlone || !canvas?.w || !canvas.h) return { left: 0, top: 0, ...page };
  const scale = Math.min(page.width / canvas.w, (page.height - barHeight) / canvas.h);
  return {
    left: (page.width - canvas.w * scale) / 2 + region.x * scale,
    top: barHeight + region.y * scale,
    width: region.w * scale,
    height: region.h * scale,
  };
}
