import { finished } from 'node:stream/promises';
import type { FastifyReply } from 'fastify';
import { createConcurrencyLimit } from './concurrencyLimit';
import { createTurnOrder } from './turnOrder';

/** Large answers that one caller is sent at the same time. */
const MOST_AT_ONCE = 2;
const QUICK_MS = 3;

let last = Promise.resolve();
/** Resolves after other requests that have come in meanwhile, for one caller at a time. */
export const yieldToOthers = (): Promise<void> =>
  (last = last.then(() => new Promise<void>((resolve) => void setImmediate(resolve))));

/** Limits how many things of one caller run at once: whoever begins hundreds holds up nobody else. */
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

/** Runs costly work of all callers in turn, one piece after the other, with time for everything else between them. */
export function createFairQueue() {
  const waiting = createTurnOrder<() => void>();
  let isGoing = false;
  const go = () => {
    const begin = waiting.next();
    isGoing = begin !== undefined;
    if (!begin) return;
    const begun = performance.now();
    begin();
    setImmediate(() => {
      const used = performance.now() - begun;
      // New requests come in one by one between two pieces; after a long piece, they get as much time.
      if (used > QUICK_MS) setTimeout(go, used);
      else go();
    });
  };
  return (caller: string) =>
    new Promise<void>((begin) => {
      waiting.add([caller], begin);
      if (!isGoing) setImmediate(go);
      isGoing = true;
    });
}

/** Sends answers that are slow to make or large, a few at once for each caller. */
export function createTurns() {
  const inLine = createCallerLimit(MOST_AT_ONCE);
  return (caller: string, reply: FastifyReply, make: () => unknown): Promise<FastifyReply> =>
    inLine(caller, async () => {
      await yieldToOthers();
      if (reply.raw.destroyed) return reply;
      void reply.send(make());
      // Waits until the answer is sent, or the caller has gone.
      await finished(reply.raw).catch(() => undefined);
      return reply;
    });
}
