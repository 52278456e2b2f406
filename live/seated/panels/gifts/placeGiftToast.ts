export interface Placed {
  /** The row of the message, counted from the top. */
  place: number;
  /** A unique number, as its key. */
  number: number;
}

interface Given {
  sender: { userID: string };
}

/** Adds a message in a free row, else in place of the oldest one of the sender with the most messages. */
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
