// @vitest-environment node
import { createServer, type ServerResponse } from 'node:http';
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { deviceFiles } from '@/platform/files/deviceFiles';
import { getChatMediaCacheSize, pruneChatMediaCache } from './pruneChatMediaCache';
import {
  clearChatMediaCacheForScope,
  clearChatMediaCacheOfOthers,
  downloadAndCacheChatMedia,
  getCachedChatMediaUri,
} from './chatMediaCache';
import type { ChatMediaCacheRequest } from './mediaNames';

const signedIn = vi.hoisted(() => ({ userID: '' }));
vi.mock('@/platform/im/engine', () => ({
  TUIChatEngine: { getMyUserID: () => signedIn.userID },
}));

const ROOT = 'cache/vorna-chat-media/';
const requests: string[] = [];
const held: ServerResponse[] = [];
const server = createServer((request, response) => {
  const path = request.url ?? '';
  requests.push(path);
  if (path === '/gone') response.writeHead(404).end('no');
  else if (path === '/empty') response.end();
  else if (path === '/slow') held.push(response);
  else response.end(path.repeat(10));
});
const picture = (path: string): ChatMediaCacheRequest => {
  const { port } = server.address() as AddressInfo;
  return { kind: 'image', sourceUri: `http://127.0.0.1:${port}${path}` };
};

beforeAll(async () => {
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
});
afterAll(() => void server.close());
beforeEach(async () => {
  signedIn.userID = 'maya';
  requests.length = 0;
  await deviceFiles.remove(ROOT);
});

it('fetches a picture once for everybody who asks, and keeps it', async () => {
  const [one, other] = await Promise.all([
    downloadAndCacheChatMedia(picture('/a.png')),
    downloadAndCacheChatMedia(picture('/a.png')),
  ]);
  expect(one).toMatch(/^blob:/);
  expect([other, await getCachedChatMediaUri(picture('/a.png'))]).toEqual([one, one]);
  expect(requests).toEqual(['/a.png']);
  expect(await (await fetch(one ?? '')).text()).toBe('/a.png'.repeat(10));
  expect(await getChatMediaCacheSize()).toBe(60);
});

it.each(['/gone', '/empty'])('leaves nothing behind when the answer is %s', async (path) => {
  expect(await downloadAndCacheChatMedia(picture(path))).toBeNull();
  expect(await deviceFiles.filesIn(ROOT)).toEqual([]);
});

it('drops what arrives after its user has gone', async () => {
  const late = downloadAndCacheChatMedia(picture('/slow'));
  await vi.waitFor(() => expect(held).toHaveLength(1));
  await clearChatMediaCacheForScope('maya');
  held.pop()?.end('late');
  expect(await late).toBeNull();
  expect(await deviceFiles.filesIn(ROOT)).toEqual([]);
});

it('keeps at sign-in only what belongs to the user who comes', async () => {
  for (const user of ['maya', 'omar', '..']) {
    signedIn.userID = user;
    await downloadAndCacheChatMedia(picture('/a.png'));
  }
  await clearChatMediaCacheOfOthers('omar');
  expect(await deviceFiles.foldersIn(ROOT)).toEqual(['omar']);
});

it('gives up what was not used for longest when there are too many files', async () => {
  const at = (index: number) => `${ROOT}maya/image/image-${index}.jpg`;
  for (let index = 0; index <= 1500; index += 1) await deviceFiles.write(at(index), 'x');
  await deviceFiles.write(`${at(7)}.access`, '1000');
  await deviceFiles.write(`${at(8)}.access`, '2000');
  await deviceFiles.write(`${ROOT}maya/image/image-1.jpg.1-a.part`, 'x');
  await pruneChatMediaCache();
  expect(await deviceFiles.find(at(7))).toBeUndefined();
  expect(await getChatMediaCacheSize()).toBe(1500);
});
