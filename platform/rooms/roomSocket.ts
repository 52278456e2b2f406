import { withTimeout } from '@/foundation/flow/withTimeout';

const OF_ROOMS = /\/rtc[/?]/;
const WHY_REFUSED = /\/rtc\/(v1\/)?validate\?/;
const LONGEST_ANSWER_MS = 3000;

/**
 * Without a network, a closed socket fires its "close" event a minute late. The room's client has the next socket by
 * then, and takes the event for the end of that one.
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
 * The room's client asks the server why a connection has failed, and waits for the answer before it tries again.
 * Without a network that would take until long after its return, so the wait is limited here.
 */
const ask = globalThis.fetch;
globalThis.fetch = (what, how) => {
  const answer = ask(what, how);
  const isWhy = typeof what === 'string' && WHY_REFUSED.test(what);
  return isWhy ? withTimeout(answer, LONGEST_ANSWER_MS) : answer;
};
