import { afterAll, beforeAll, expect, it } from 'vitest';
import { LARGEST_FILE } from '@/local/files/fileStore';
import { startTestService, type TestService } from '@/local/im/testService';

let service: TestService;
let authorization: string;

beforeAll(async () => {
  service = await startTestService();
  const { userId, userSig } = service.im.issueUserSig(service.person('Anna'));
  authorization = `Bearer ${userId}:${userSig}`;
});
afterAll(() => service.end());

const upload = (type: string, body: BodyInit, headers = {}) =>
  fetch(`${service.origin}/im/files?name=${encodeURIComponent('夏天 1')}`, {
    method: 'POST',
    headers: { Authorization: authorization, 'Content-Type': type, ...headers },
    body,
  });

it.each([
  ['image/png', 'image/png', null],
  ['text/html', 'application/octet-stream', 'attachment'],
  ['image/svg+xml', 'application/octet-stream', 'attachment'],
])('%s comes back as %s', async (type, servedAs, disposition) => {
  const { url } = (await (await upload(type, '<script>')).json()) as { url: string };
  const served = await fetch(url);
  expect(await served.text()).toBe('<script>');
  const { headers } = served;
  expect([headers.get('content-type'), headers.get('content-length')]).toEqual([servedAs, '8']);
  expect(headers.get('x-content-type-options')).toBe('nosniff');
  expect(headers.get('content-disposition')?.split(';')[0] ?? null).toBe(disposition);
});

it('takes nothing from strangers, and nothing too large', async () => {
  const stranger = await upload('image/png', 'x', { Authorization: 'Bearer nobody:1.x' });
  expect(stranger.status).toBe(401);
  const large = await upload('video/mp4', new Blob([new Uint8Array(LARGEST_FILE + 1)]));
  expect(large.status).toBe(413);
});
