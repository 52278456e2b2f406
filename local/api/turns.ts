import { finished } from 'node:stream/promises';
import type { FastifyReply } from 'fastify';
import { createConcurrencyLimit } from './concurrencyLimit';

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

interface TurnOrder<Waiting> {
  add(path: readonly string[], one: Waiting): void;
  /** How many wait behind this name, or in all. */
  count(path?: readonly string[]): number;
  next(): Waiting | undefined;
}

/** A queue in which callers take turns by names, such as their address and then their device. */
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
