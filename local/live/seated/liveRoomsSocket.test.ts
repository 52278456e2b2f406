import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { LocalContext } from '@/local/service';
import { createLiveRoomsSocket } from './liveRoomsSocket';

afterEach(() => void vi.useRealTimers());

it('closes the line of somebody who has signed out and only listens', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const authenticate = vi.fn();
  const door = createLiveRoomsSocket({ im: { authenticate } as unknown as LocalContext['im'] });
  const server = createServer();
  const onGone = vi.fn();
  door.open(server, { operations: {}, onCome: () => ({}), onGone, onSignedOut: vi.fn() });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const phone = new WebSocket(`ws://127.0.0.1:${port}/live-rooms`);
  await new Promise((resolve) => phone.once('open', resolve));
  const request = { sdkAppID: 1, userID: 'maya', userSig: 'sig' };
  phone.send(JSON.stringify({ id: 1, call: 'login', request }));
  await new Promise((resolve) => phone.once('message', resolve));

  vi.advanceTimersByTime(10_000);
  await new Promise((resolve) => phone.once('ping', resolve));
  expect(onGone).not.toHaveBeenCalled();
  authenticate.mockImplementation(() => {
    throw new Error('This session has ended');
  });
  await new Promise((resolve) => setTimeout(resolve, 50));
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(onGone).toHaveBeenCalledWith('maya'));
  await door.close();
  server.close();
});
