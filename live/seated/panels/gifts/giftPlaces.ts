const PLACES = [0, 1, 2];

interface Placed {
  /** From above. */
  place: number;
}

/** Adds one where nothing stands, or else in the place of the eldest. */
export function placed<T extends object>(shown: readonly (T & Placed)[], next: T) {
  const free = PLACES.find((place) => shown.every((one) => one.place !== place));
  const place = free ?? shown[0]?.place ?? 0;
  return [...shown.filter((one) => one.place !== place), { ...next, place }];
}
