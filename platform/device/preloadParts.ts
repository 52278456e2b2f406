/** A phone has all parts of the app already. */
export const preloadParts = (_parts: readonly (() => Promise<unknown>)[]): Promise<void> =>
  Promise.resolve();
