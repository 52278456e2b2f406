const LONGEST = 240;
const SHORTEST = 72;

/** The box of a picture in the list: its own shape, within what a thumb can see past. */
export function pictureSize(width: number, height: number): { width: number; height: number } {
  if (!(width > 0) || !(height > 0)) return { width: 180, height: 180 };
  const scale = Math.min(1, LONGEST / Math.max(width, height));
  return {
    width: Math.max(SHORTEST, Math.round(width * scale)),
    height: Math.max(SHORTEST, Math.round(height * scale)),
  };
}
