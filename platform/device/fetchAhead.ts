/** A phone has all parts of the app already. */
export const fetchAhead = (_parts: readonly (() => Promise<unknown>)[]): Promise<void> =>
  Promise.resolve();
