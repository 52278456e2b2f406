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

interface TurnOrder<Waiting> {
  add(path: readonly string[], one: Waiting): void;
  /** How many wait behind this name, or in all. */
  count(path?: readonly string[]): number;
  next(): Waiting | undefined;
}

/** Who waits, each behind names such as their address and their device: at every fork, the names take turns. */
export function createTurnOrder<Waiting>(): TurnOrder<Waiting> {
  const own: Waiting[] = [];
  const branches = new Map<string, TurnOrder<Waiting>>();
  const order: TurnOrder<Waiting> = {
    add([name, ...rest], one) {
      if (name === undefined) return void own.push(one);
      const branch = branches.get(name) ?? createTurnOrder<Waiting>();
      branches.set(name, branch);
      branch.add(rest, one);
    },
    count([name, ...rest] = []) {
      if (name !== undefined) return branches.get(name)?.count(rest) ?? 0;
      return [...branches.values()].reduce((sum, branch) => sum + branch.count(), own.length);
    },
    next() {
      const [first] = branches;
      if (!first) return own.shift();
      const [name, branch] = first;
      const one = branch.next();
      // Behind the others, whose turn it is now.
      branches.delete(name);
      if (branch.count() > 0) branches.set(name, branch);
      return one;
    },
  };
  return order;
}

/** Begins one thing after the other, with time for everything else between them; of all who wait, each caller in turn. */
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
      // Whoever is just coming is let in one by one, between two things: after a long one they get as much time.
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
