import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestServices } from '@/local/testServices';
import { createConnection } from '@/platform/liveRooms/connection';

let services: Awaited<ReturnType<typeof startTestServices>>;
const opened: WebSocket[] = [];
beforeAll(async () => {
  services = await startTestServices();
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(address: string) {
        super(address);
        opened.push(this);
      }
    },
  );
});
beforeEach(() => void (opened.length = 0));
afterAll(async () => {
  vi.unstubAllGlobals();
  await services.end();
});

function openLine() {
  const said: string[] = [];
  const place = { isRoom: false };
  const line = createConnection({
    address: () => `${services.settings.apiOrigin.replace('http', 'ws')}/live-rooms`,
    hear: () => undefined,
    isInRoom: () => place.isRoom,
    onSignedIn: (data) =>
      said.push(JSON.stringify(data).includes('"isInRoom":true') ? 'back in the room' : 'here'),
    onLost: () => said.push('lost'),
    onBeat: () => undefined,
  });
  return { line, said, place };
}

it('a phone whose line breaks comes back into its room by itself; one that signs out leaves it', async () => {
  const { context } = services;
  const { sdkAppId: sdkAppID, ...maya } = context.im.issueUserSig(
    context.accounts.create({ name: 'Maya' }).imUserId,
  );
  const credentials = { sdkAppID, userID: maya.userId, userSig: maya.userSig };
  const { line, said, place } = openLine();
  expect(await line.login(credentials)).toMatchObject({ code: 0 });
  const liveInfo = { liveID: `live_${maya.userId}`, liveName: 'Harbour' };
  expect(await line.call('createLive', { liveInfo })).toMatchObject({ code: 0 });

  place.isRoom = true;
  opened[0]?.close();
  await vi.waitFor(() => expect(said).toEqual(['here', 'lost', 'back in the room']), 5000);
  expect(await line.call('beat', {})).toMatchObject({ code: 0 });
  line.close();
  await expect(line.call('beat', {})).rejects.toThrow();

  const other = openLine();
  await other.line.login(credentials);
  expect(await other.line.call('fetchLiveList', {})).toMatchObject({ data: { liveList: [] } });
  other.line.close();
});

it('credentials that are refused are not tried again', async () => {
  const { line } = openLine();
  const forged = { sdkAppID: 1, userID: 'maya', userSig: 'x.y' };
  expect((await line.login(forged)).code).not.toBe(0);
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(opened).toHaveLength(1);
});
