import type { IMMessage } from '@/platform/im/models/messages';

type Placed = Pick<IMMessage, 'ID' | 'time' | 'sequence'>;

/**
 * The one order of messages: by their place in the conversation. Those without one are on their way, and stand
 * by their time, below what came in the same second. Times alone won't do: clocks can be wrong for a while.
 */
export function compareMessages(a: Placed, b: Placed): number {
  const isPlaced = a.sequence !== undefined && b.sequence !== undefined;
  if (isPlaced && a.sequence !== b.sequence) return Number(a.sequence) - Number(b.sequence);
  if (a.time !== b.time) return a.time - b.time;
  if (a.sequence !== b.sequence) return a.sequence === undefined ? 1 : -1;
  return a.ID < b.ID ? -1 : a.ID > b.ID ? 1 : 0;
}

/**
 * A new list without the `removed` objects and with the `added` ones in their places.
 * Works from the end, where new messages belong, so that a long history costs nothing.
 */
export function placeMessages<M extends Placed>(
  list: readonly M[],
  removed: readonly M[],
  added: readonly M[],
): M[] {
  const next = list.slice();
  for (const message of removed) {
    const at = next.lastIndexOf(message);
    if (at >= 0) next.splice(at, 1);
  }
  const incoming = [...added].sort(compareMessages);
  let kept = next.length - 1;
  let free = next.length + incoming.length - 1;
  for (let message = incoming.pop(); message; free -= 1) {
    const neighbour = next[kept];
    if (kept >= 0 && neighbour && compareMessages(neighbour, message) > 0) {
      next[free] = neighbour;
      kept -= 1;
    } else {
      next[free] = message;
      message = incoming.pop();
    }
  }
  return next;
}
