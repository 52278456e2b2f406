/** Taps closer together than this count as one. */
const ONE_TAP_MS = 100;
const SEND_EVERY_MS = 6000;

interface LikeBatchesOptions {
  send(count: number): Promise<void>;
  /** Called when likes were sent, to show their hearts. */
  onSent(): void;
}

/**
 * Counts likes and sends them together: the first at once, those of the next seconds as one. Likes that could not be
 * sent are lost, and the next tap is sent at once again.
 */
export function createLikeBatches({ send, onSent }: LikeBatchesOptions) {
  let tappedAt = -Infinity;
  let arrivedAt = -Infinity;
  let waiting = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function flush() {
    clearTimeout(timer);
    timer = undefined;
    if (waiting === 0) return;
    const count = waiting;
    waiting = 0;
    send(count).then(
      () => (arrivedAt = Date.now()),
      (error: unknown) => console.warn('[Like] not sent', error),
    );
  }
  function flushWithHearts() {
    flush();
    onSent();
  }
  return {
    like() {
      const now = Date.now();
      if (now - tappedAt < ONE_TAP_MS) return;
      tappedAt = now;
      waiting += 1;
      const rest = arrivedAt + SEND_EVERY_MS - now;
      if (rest <= 0) flushWithHearts();
      else timer ??= setTimeout(flushWithHearts, rest);
    },
    /** Sends the last likes when the user leaves. */
    flush,
  };
}
