const MAX_ID_LENGTH = 14;

/** Shown for people without a known name. */
export const shortId = (id: string): string =>
  id.length > MAX_ID_LENGTH ? `${id.slice(0, 6)}…${id.slice(-4)}` : id;
