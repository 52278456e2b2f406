import { withTimeout } from '@/foundation/flow/withTimeout';

const OF_ROOMS = /\/rtc[/?]/;
const WHY_REFUSED = /\/rtc\/(v1\/)?validate\?/;
const LONGEST_ANSWER_MS = 3000;

/**
 * A line that is closed without a network tells its end a minute late. The room's client has the next one by then,
 * and takes it for the end of that.
 */
class RoomSocket extends WebSocket {
  override close(code?: number, reason?: string): void {
    if (this.readyState >= WebSocket.CLOSING) return;
    super.close(code, reason);
    if (!OF_ROOMS.test(this.url)) return;
    this.dispatchEvent(Object.assign(new Event('close'), { code, reason }));
  }
}

globalThis.WebSocket = RoomSocket;

/**
 * The room's client asks why a line has failed, and begins no other one before the answer. Without a network that
 * would take until long after its return.
 */
const ask = globalThis.fetch;
globalThis.fetch = (what, how) => {
  const answer = ask(what, how);
  const isWhy = typeof what === 'string' && WHY_REFUSED.test(what);
  return isWhy ? withTimeout(answer, LONGEST_ANSWER_MS) : answer;
};
