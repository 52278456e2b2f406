export interface GridShape {
  /** Of one cell, in points. */
  side: number;
  count: number;
}

export const COLUMNS = 3;
export const GAP = 8;

const within = (value: number, most: number) => Math.max(0, Math.min(most, value));

/** The place over which the middle of a dragged picture lies. */
export function dropIndexOf(
  { side, count }: GridShape,
  origin: number,
  offset: { x: number; y: number },
): number {
  const pitch = side + GAP;
  const along = (start: number, by: number) => Math.floor((start * pitch + side / 2 + by) / pitch);
  const column = within(along(origin % COLUMNS, offset.x), COLUMNS - 1);
  const lastRow = Math.ceil(count / COLUMNS) - 1;
  const row = within(along(Math.floor(origin / COLUMNS), offset.y), lastRow);
  return Math.min(row * COLUMNS + column, count - 1);
}

export function moveItem<T>(items: readonly T[], from: number, to: number): T[] {
  const rest = items.filter((_item, at) => at !== from);
  return [...rest.slice(0, to), ...items.slice(from, from + 1), ...rest.slice(to)];
}
