/*
 * Serves shared pages over a real HTTP server and notes in `made` whose turns were asked for.
 * Readers who leave their answers unread hold pages open, which shows both that one page serves
 * several readers and that a sharer has a limit.
 */
import { once } from 'node:events';
import { request, type IncomingMessage } from 'node:http';
import { fastify } from 'fastify';
import { expect, it } from 'vitest';
import { createSharePages } from './sharePage';

it('makes a shared page once for all who read it, and keeps a few of one person at a time', async () => {
  const made: string[] = [];
  const send = createSharePages((id) => {
    made.push(id);
    // So long an answer does not fit into the buffers of a connection, so whoever does not read it
    // keeps the page open.
    return [{ q: 'Long?', a: 'x'.repeat(10_000_000), attachments: [] }];
  });
  const server = fastify({ forceCloseConnections: true });
  server.get<{ Params: { sharer: string; id: string } }>('/:sharer/:id', ({ params }, reply) =>
    send(params.id, params.sharer, reply),
  );
  const address = await server.listen();
  const ask = (path: string) => {
    const asked = request(`${address}/${path}`, { agent: false }).end();
    const answered = once(asked, 'response') as Promise<[IncomingMessage]>;
    answered.catch(() => undefined);
    asked.on('error', () => undefined);
    const read = async () => {
      const [answer] = await answered;
      await once(answer.resume(), 'end');
    };
    return { leave: () => asked.destroy(), read };
  };
  const unread = ['1', '1', '2', '3', '4'].map((id) => ask(`greedy/${id}`));
  // Five readers, but four pages: both who ask for 1 share one. That fills the limit of the
  // sharer, so 5 and 6 have to wait while 7, of another sharer, is made.
  await expect.poll(() => made.length).toBe(4);
  unread.push(ask('greedy/5'), ask('greedy/6'));
  await ask('modest/7').read();
  expect([...made].sort()).toEqual(['1', '2', '3', '4', '7']);
  unread.forEach(({ leave }) => leave());
  // The places are free again. Nobody waits for 5 any more, so it is skipped, and 6 is made once,
  // for this new reader.
  await ask('greedy/6').read();
  expect(made.slice(5)).toEqual(['6']);
  await server.close();
});
