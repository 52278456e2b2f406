/** Decides whether an older page may be loaded: once for each point that the history has reached. */
export function createHistoryPageController({ now = Date.now, noProgressRetryMs = 1500 } = {}) {
  const requested = new Set<string>();
  const pausedUntil = new Map<string, number>();
  let active: string | undefined;
  return {
    tryBegin(boundary: string): boolean {
      if (active !== undefined || !boundary || requested.has(boundary)) return false;
      if ((pausedUntil.get(boundary) ?? 0) > now()) return false;
      active = boundary;
      requested.add(boundary);
      return true;
    },
    /** A point that brought no messages, or failed, may be tried again after a pause. */
    complete({ advanced }: { advanced: boolean }): void {
      if (active === undefined) return;
      if (!advanced) {
        requested.delete(active);
        pausedUntil.set(active, now() + noProgressRetryMs);
      }
      active = undefined;
    },
    /** Milliseconds left of that pause. */
    getRetryDelay: (boundary: string): number =>
      Math.max(0, (pausedUntil.get(boundary) ?? 0) - now()),
  };
}

const OPEN_HISTORY_SCROLLABLE_SLACK_PX = 24;

/** More than a screen full: an open chat can be scrolled, and history comes by scrolling. */
export const isScreenFilled = (content: number, viewport: number): boolean =>
  viewport > 0 && content > viewport + OPEN_HISTORY_SCROLLABLE_SLACK_PX;
