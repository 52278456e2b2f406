/**
 * How long a phone that lost its connection keeps its place in a room; then both the phone and the service give it
 * up.
 */
export const RECONNECT_GRACE_MS = 45_000;
