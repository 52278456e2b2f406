/** So long a phone whose line broke keeps its place in a room; then it and the service give it up alike. */
export const RECONNECT_GRACE_MS = 45_000;
