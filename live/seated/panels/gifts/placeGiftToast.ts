export interface Placed {
  /** From above. */
  place: number;
  /** No other one that is shown has it. */
  number: number;
}

interface Given {
  sender: { userID: string };
}

/** Adds one where nothing stands, or else in the place of the eldest of whoever has most. */
export function placeGiftToast<T extends Given>(
  shown: readonly (T & Placed)[],
  next: T,
  places: number,
): (T & Placed)[] {
  if (places < 1) return [];
  const all = Array.from({ length: places }, (_, place) => place);
  const free = all.find((place) => shown.every((one) => one.place !== place));
  const held = ({ sender }: Given) =>
    [...shown, next].filter((one) => one.sender.userID === sender.userID).length;
  const most = Math.max(...shown.map(held));
  const place = free ?? shown.find((one) => held(one) === most)?.place ?? 0;
  const number = (shown.at(-1)?.number ?? 0) + 1;
  return [...shown.filter((one) => one.place !== place), { ...next, place, number }];
}
