/** A phone's touch ends where it began. */
export function keepLongTouches(): void {}
