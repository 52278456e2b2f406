import { performance } from 'node:perf_hooks';
import { Worker } from 'node:worker_threads';
import { WebSocket } from 'ws';
import { delay } from '@/foundation/flow/withTimeout';
import type { ServiceFrame } from '@/platform/im/protocol';
import { createImWorld } from '@/tests/contract/im/imWorld';
import type { Measurement } from './im';

const SECONDS = 30;
/** The number of people who talk in pairs, and are measured; all others listen in a thread of their own. */
const TALKING = 40;

const LISTENERS = `
  const { workerData, parentPort } = require('node:worker_threads');
  const { WebSocket } = require('ws');
  const { url, logins } = workerData;
  let ready = 0;
  for (const login of logins) {
    const line = new WebSocket(url);
    line.on('open', () => line.send(login));
    line.once('message', () => (ready += 1) === logins.length && parentPort.postMessage('ready'));
  }
`;

/** Two people at a time talk to each other while everybody is in one group, and a fifth is said there. */
export async function measureTown(people: number, perSecond: number): Promise<Measurement[]> {
  const world = await createImWorld();
  const url = `ws://127.0.0.1:${world.port}/im`;
  try {
    const { groupID, members } = await world.ask('crowd', people);
    const logins = members.map(({ sdkAppId: SDKAppID, userId: userID, userSig }) => {
      const request = { SDKAppID, userID, userSig, deviceID: 'phone' };
      return JSON.stringify({ id: 1, call: 'login', request });
    });
    const workerData = { url, logins: logins.slice(TALKING) };
    const listeners = new Worker(LISTENERS, { eval: true, workerData });
    await new Promise((resolve) => listeners.once('message', resolve));

    const sentAt = new Map<string, number>();
    const waits: number[] = [];
    const lines = await Promise.all(
      logins.slice(0, TALKING).map(async (login, at) => {
        const line = new WebSocket(url);
        line.on('message', (data) => {
          const frame = JSON.parse(String(data)) as ServiceFrame;
          if (!('event' in frame) || frame.event.type !== 'messages') return;
          for (const { ID, from } of frame.event.messages) {
            const sent = from === members[at]?.userId ? undefined : sentAt.get(ID);
            if (sent !== undefined) waits.push(performance.now() - sent);
          }
        });
        await new Promise((resolve) => line.once('open', resolve));
        line.send(login);
        await new Promise((resolve) => line.once('message', resolve));
        return line;
      }),
    );
    await delay(1000);
    for (let at = 0; at < perSecond * SECONDS; at += 1) {
      const isForAll = at % 5 === 0;
      const speaker = at % TALKING;
      const other = members[speaker % 2 === 0 ? speaker + 1 : speaker - 1]?.userId ?? '';
      const ID = `town-${at}`;
      const request = {
        ID,
        ...(isForAll
          ? { to: groupID, conversationType: 'GROUP' }
          : { to: other, conversationType: 'C2C' }),
        type: 'TIMTextElem',
        payload: { text: `Message ${at}` },
        cloudCustomData: '',
      };
      if (!isForAll) sentAt.set(ID, performance.now());
      lines[speaker]?.send(JSON.stringify({ id: at + 2, call: 'sendMessage', request }));
      await delay((1000 / perSecond) * (0.5 + Math.random()));
    }
    await delay(500);
    for (const line of lines) line.terminate();
    await listeners.terminate();
    if (waits.length !== sentAt.size) throw new Error(`${waits.length} of ${sentAt.size} came`);
    waits.sort((a, b) => a - b);
    const what = `${people} people with ${perSecond} messages a second, a fifth to a group of all`;
    return [
      { what: `${what}: until somebody sees theirs`, ms: waits[waits.length >> 1] ?? NaN },
      { what: 'the same, for 99 of 100', ms: waits[Math.floor(waits.length * 0.99)] ?? NaN },
    ];
  } finally {
    await world.end();
  }
}
