/** So that old payments in many chats don't slow down the rest of the app. */
const SCAN_MAX_ACTIVE_CONVERSATIONS = 2;

/** Lets two chats be looked through at a time. Of those that wait, the lowest rank goes first. */
export function createScannerSlots(most = SCAN_MAX_ACTIVE_CONVERSATIONS) {
  let active = 0;
  // The rank changes while one waits: the user may open that chat.
  const waiting: { rank(): number; go(): void }[] = [];
  return async function inSlot<T>(rank: () => number, work: () => Promise<T>): Promise<T> {
    if (active < most) active += 1;
    else {
      await new Promise<void>((go) => {
        const behind = waiting.findIndex((other) => other.rank() > rank());
        waiting.splice(behind < 0 ? waiting.length : behind, 0, { rank, go });
      });
    }
    try {
      return await work();
    } finally {
      const next = waiting.shift();
      if (next) next.go();
      else active -= 1;
    }
  };
}
