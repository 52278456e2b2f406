const MAX_ID_LENGTH = 14;

/** For those whose name nobody knows. */
export const shortId = (id: string): string =>
  id.length > MAX_ID_LENGTH ? `${id.slice(0, 6)}…${id.slice(-4)}` : id;
