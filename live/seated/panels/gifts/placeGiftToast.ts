export interface Placed {
  /** From above. */
  place: number;
  /** No other one that is shown has it. */
  number: number;
}

/** Adds one where nothing stands, or else in the place of the eldest. */
export function placeGiftToast<T extends object>(
  shown: readonly (T & Placed)[],
  next: T,
  places: number,
): (T & Placed)[] {
  if (places < 1) return [];
  const all = Array.from({ length: places }, (_, place) => place);
  const free = all.find((place) => shown.every((one) => one.place !== place));
  const place = free ?? shown[0]?.place ?? 0;
  const number = (shown.at(-1)?.number ?? 0) + 1;
  return [...shown.filter((one) => one.place !== place), { ...next, place, number }];
}
