import { performance } from 'node:perf_hooks';
import { WebSocket } from 'ws';
import { delay } from '@/foundation/flow/withTimeout';
import type { ServiceFrame } from '@/platform/im/protocol';
import { createImWorld } from '@/tests/contract/im/imWorld';
import type { Measurement } from './im';

const PEOPLE = 200;
const PER_SECOND = 20;
const SECONDS = 10;

/** A busy group: from the moment somebody sends until each of the others has it. */
export async function measureCrowd(): Promise<Measurement[]> {
  const world = await createImWorld();
  try {
    const { groupID, members } = await world.ask('crowd', PEOPLE);
    const sentAt = new Map<string, number>();
    const waits: number[] = [];
    const lines = await Promise.all(
      members.map(async ({ sdkAppId: SDKAppID, userId: userID, userSig }) => {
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
    for (let at = 0; at < PER_SECOND * SECONDS; at += 1) {
      const ID = `crowd-${at}`;
      const payload = { text: `Message ${at}` };
      const type = 'TIMTextElem';
      const request = { ID, to: groupID, conversationType: 'GROUP', type, payload };
      sentAt.set(ID, performance.now());
      lines[at % PEOPLE]?.send(
        JSON.stringify({
          id: at + 2,
          call: 'sendMessage',
          request: { ...request, cloudCustomData: '' },
        }),
      );
      await delay(1000 / PER_SECOND);
    }
    await delay(500);
    for (const line of lines) line.terminate();
    const expected = PEOPLE * PER_SECOND * SECONDS;
    if (waits.length !== expected) throw new Error(`${waits.length} of ${expected} came`);
    waits.sort((a, b) => a - b);
    const what = `${PEOPLE} people in a group with ${PER_SECOND} messages a second: until they see one`;
    return [{ what, ms: waits[waits.length / 2] ?? NaN }];
  } finally {
    await world.end();
  }
}
