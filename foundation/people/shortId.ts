const LONGEST_ID = 14;

/** For those whose name nobody knows. */
export const shortId = (id: string): string =>
  id.length > LONGEST_ID ? `${id.slice(0, 6)}…${id.slice(-4)}` : id;
