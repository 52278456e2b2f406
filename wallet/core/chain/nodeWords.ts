/** A node has this very transaction already. */
export const HAS_IT =
  /already ?known|known transaction|already (been )?imported|existing tx with same hash/i;
const NONCE_USED = /nonce too low|old ?nonce/i;

/** The node has this transaction, or another one in its place. */
export const isAlreadySubmitted = (said: string): boolean =>
  HAS_IT.test(said) || NONCE_USED.test(said);
