import type { IMMessage } from '@/platform/im/models';

type Placed = Pick<IMMessage, 'ID' | 'time' | 'sequence'>;

/** The one order of messages: by time, then by sequence with a missing one last, then by id. */
export function compareMessages(a: Placed, b: Placed): number {
  if (a.time !== b.time) return a.time - b.time;
  const first = a.sequence ?? Infinity;
  const second = b.sequence ?? Infinity;
  if (first !== second) return first < second ? -1 : 1;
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
