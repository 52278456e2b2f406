import { finished } from 'node:stream/promises';
import type { FastifyReply } from 'fastify';
import { createConcurrencyLimit } from './concurrencyLimit';

/** Large answers that one caller is sent at the same time. */
const MOST_AT_ONCE = 2;
const QUICK_MS = 3;

let last = Promise.resolve();
/** Resolves once everything that has come in meanwhile was heard, and for one caller at a time. */
export const yieldToOthers = (): Promise<void> =>
  (last = last.then(() => new Promise<void>((resolve) => void setImmediate(resolve))));

/** Lets only so many things of one caller go on at once: whoever begins hundreds waits for their own, and nobody else does. */
export function createCallerLimit(most: number) {
  const callers = new Map<
    string,
    { atOnce: ReturnType<typeof createConcurrencyLimit>; asking: number }
  >();
  return async <T>(caller: string, work: () => Promise<T>): Promise<T> => {
    const line = callers.get(caller) ?? { atOnce: createConcurrencyLimit(most), asking: 0 };
    callers.set(caller, line);
    line.asking += 1;
    try {
      return await line.atOnce(work);
    } finally {
      line.asking -= 1;
      if (line.asking === 0) callers.delete(caller);
    }
  };
}

/** Begins one thing after the other, with time for everything else between them; of all who wait, each caller in turn. */
export function createFairQueue() {
  const waiting = new Map<string, (() => void)[]>();
  let isGoing = false;
  const go = () => {
    const [next] = waiting;
    isGoing = next !== undefined;
    if (!next) return;
    const [caller, line] = next;
    const begin = line.shift();
    waiting.delete(caller);
    if (line.length > 0) waiting.set(caller, line);
    const begun = performance.now();
    begin?.();
    setImmediate(() => {
      const used = performance.now() - begun;
      // Whoever is just coming is let in one by one, between two things: after a long one they get as much time.
      if (used > QUICK_MS) setTimeout(go, used);
      else go();
    });
  };
  return (caller: string) =>
    new Promise<void>((begin) => {
      const line = waiting.get(caller);
      if (line) line.push(begin);
      else waiting.set(caller, [begin]);
      if (!isGoing) setImmediate(go);
      isGoing = true;
    });
}

/** For answers that take a while to make, or fill the memory until they are read. */
export function createTurns() {
  const inLine = createCallerLimit(MOST_AT_ONCE);
  return (caller: string, reply: FastifyReply, make: () => unknown): Promise<FastifyReply> =>
    inLine(caller, async () => {
      await yieldToOthers();
      if (reply.raw.destroyed) return reply;
      void reply.send(make());
      // Whoever has gone meanwhile needs no more of it.
      await finished(reply.raw).catch(() => undefined);
      return reply;
    });
}
