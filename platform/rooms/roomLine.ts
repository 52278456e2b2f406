const OF_ROOMS = /\/rtc[/?]/;

/**
 * A line that is closed without a network tells its end a minute late. The room's client has the next one by then,
 * and takes it for the end of that.
 */
class RoomLine extends WebSocket {
  override close(code?: number, reason?: string): void {
    if (this.readyState >= WebSocket.CLOSING) return;
    super.close(code, reason);
    if (!OF_ROOMS.test(this.url)) return;
    this.dispatchEvent(Object.assign(new Event('close'), { code, reason }));
  }
}

globalThis.WebSocket = RoomLine;
