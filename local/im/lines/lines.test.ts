import { EventEmitter } from 'node:events';
import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import type { WebSocket } from 'ws';
import { createLines } from './lines';

it('a message to a crowd leaves others their turn, and reaches everybody in order', async () => {
  const lines = createLines({
    revision: () => 1,
    describe: () => ({ type: 'conversations', changed: [] }) as never,
  });
  const heard = new Map<string, string[]>();
  const crowd = Array.from({ length: 400 }, (_, at) => `guest ${at}`);
  for (const user of crowd) {
    heard.set(user, []);
    const socket = Object.assign(new EventEmitter(), {
      bufferedAmount: 0,
      send(frame: string) {
        // As long as a real line takes.
        const ends = performance.now() + 0.05;
        while (performance.now() < ends);
        heard.get(user)?.push((JSON.parse(frame) as { event: { groupID: string } }).event.groupID);
      },
    });
    lines.open(user, socket as unknown as WebSocket);
  }
  const toldBy = () => [...heard.values()].filter((news) => news.length > 0).length;
  const say = (groupID: string) =>
    lines.together(
      crowd.map((user) => () => {
        lines.tell(user, () => ({ type: 'members', groupID, userIDList: [] }));
      }),
    );
  say('first');
  say('second');
  expect(toldBy()).toBeLessThan(crowd.length);
  let turns = 0;
  for (; toldBy() < crowd.length; turns += 1) await setImmediate();
  expect(turns).toBeGreaterThan(2);
  expect(new Set([...heard.values()].map(String))).toEqual(new Set(['first,second']));
});
