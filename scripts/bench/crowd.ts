import { performance } from 'node:perf_hooks';
import { WebSocket } from 'ws';
import { delay } from '@/foundation/flow/withTimeout';
import type { ServiceFrame } from '@/platform/im/protocol';
import { createImWorld } from '@/tests/contract/im/imWorld';
import type { Measurement } from './im';

/** In larger groups the other members are offline. */
const MOST_PRESENT = 200;
const SECONDS = 10;

/** Measures a busy group: from the moment of sending until every member who is online has the message. */
export async function measureCrowd(people: number, perSecond: number): Promise<Measurement[]> {
  const present = people > MOST_PRESENT ? 50 : people;
  const world = await createImWorld();
  try {
    const { groupID, members } = await world.ask('crowd', people);
    const sentAt = new Map<string, number>();
    const waits: number[] = [];
    const lines = await Promise.all(
      members.slice(0, present).map(async ({ sdkAppId: SDKAppID, userId: userID, userSig }) => {
        const line = new WebSocket(`ws://127.0.0.1:${world.port}/im`);
        line.on('message', (data) => {
          const frame = JSON.parse(String(data)) as ServiceFrame;
          if (!('event' in frame) || frame.event.type !== 'messages') return;
          for (const { ID } of frame.event.messages) {
            waits.push(performance.now() - (sentAt.get(ID) ?? NaN));
          }
        });
        await new Promise((resolve) => line.once('open', resolve));
        const request = { SDKAppID, userID, userSig, deviceID: 'phone' };
        line.send(JSON.stringify({ id: 1, call: 'login', request }));
        await new Promise((resolve) => line.once('message', resolve));
        return line;
      }),
    );
    for (let at = 0; at < perSecond * SECONDS; at += 1) {
      const ID = `crowd-${at}`;
      const payload = { text: `Message ${at}` };
      const type = 'TIMTextElem';
      const request = { ID, to: groupID, conversationType: 'GROUP', type, payload };
      sentAt.set(ID, performance.now());
      lines[at % present]?.send(
        JSON.stringify({
          id: at + 2,
          call: 'sendMessage',
          request: { ...request, cloudCustomData: '' },
        }),
      );
      await delay(1000 / perSecond);
    }
    await delay(500);
    for (const line of lines) line.terminate();
    const expected = present * perSecond * SECONDS;
    if (waits.length !== expected) throw new Error(`${waits.length} of ${expected} came`);
    waits.sort((a, b) => a - b);
    const what = `${present} of ${people} in a group with ${perSecond} messages a second: until they see one`;
    return [{ what, ms: waits[waits.length / 2] ?? NaN }];
  } finally {
    await world.end();
  }
}
