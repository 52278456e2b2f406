import { once } from 'node:events';
import { request, type IncomingMessage } from 'node:http';
import { setTimeout as delay } from 'node:timers/promises';
import { fastify } from 'fastify';
import { expect, it } from 'vitest';
import { createFairQueue, createTurns } from './turns';

it('makes a few large answers of each caller at a time, and no more for who has left', async () => {
  const made: string[] = [];
  const inTurns = createTurns();
  const server = fastify({ forceCloseConnections: true });
  server.get<{ Params: { caller: string } }>('/:caller', ({ params: { caller } }, reply) =>
    inTurns(caller, reply, () => {
      made.push(caller);
      return 'x'.repeat(10_000_000);
    }),
  );
  const address = await server.listen();
  const ask = async (caller: string) => {
    const asked = request(`${address}/${caller}`, { agent: false }).end();
    const [answer] = (await once(asked, 'response')) as [IncomingMessage];
    return { leave: () => asked.destroy(), read: () => once(answer.resume(), 'end') };
  };
  const [first, second] = await Promise.all([ask('greedy'), ask('greedy')]);
  const third = ask('greedy');
  // Gone before their turn.
  const gone = request(`${address}/greedy`, { agent: false }).end();
  gone.on('error', () => undefined);
  await delay(50);
  gone.destroy();
  await (await ask('modest')).read();
  expect(made).toEqual(['greedy', 'greedy', 'modest']);
  first.leave();
  await (await third).read();
  await second.read();
  await (await ask('greedy')).read();
  expect(made).toEqual(['greedy', 'greedy', 'modest', 'greedy', 'greedy']);
  await server.close();
});

it('lets each caller begin in turn, however much one of them wants', async () => {
  const roundOf = createFairQueue();
  const begun: string[] = [];
  const begin = (caller: string) => roundOf(caller).then(() => begun.push(caller));
  await Promise.all(['greedy', 'greedy', 'greedy', 'modest'].map(begin));
  expect(begun).toEqual(['greedy', 'modest', 'greedy', 'greedy']);
});
