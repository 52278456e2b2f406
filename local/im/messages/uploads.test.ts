/*
 * Runs a whole test service and uploads files to it over HTTP, then looks at how they are served
 * and where they may be used. The tests share one service and the credentials of one person, both
 * made before the first test. `upload` sends a file with these credentials; the test for large
 * files builds its request by hand, as it never sends a body.
 */
import { once } from 'node:events';
import { request, type IncomingMessage } from 'node:http';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { LARGEST_FILE } from '@/local/files/fileStore';
import { TYPES, type MessageType } from '@/platform/im/constants';
import { startTestService, textTo, type TestService } from '@/local/im/testService';

let service: TestService;
let authorization: string;

// The id and the signature are joined by a colon, because the upload path splits the header there.
beforeAll(async () => {
  service = await startTestService();
  const { userId, userSig } = service.im.issueUserSig(service.person('Anna'));
  authorization = `Bearer ${userId}:${userSig}`;
});
afterAll(() => service.end());

/**
 * The given headers are spread last, so a test can replace the credentials. The name has a space
 * and letters beyond ASCII, so it must be encoded to stand in an address.
 */
const upload = (type: string, body: BodyInit, headers = {}) =>
  fetch(`${service.origin}/im/files?name=${encodeURIComponent('夏天 1')}`, {
    method: 'POST',
    headers: { Authorization: authorization, 'Content-Type': type, ...headers },
    body,
  });

// Each row holds the type sent, the type served and the disposition, where null means that the
// header is missing. HTML and SVG can carry scripts that a browser would run, so they come back as
// plain bytes to download.
it.each([
  ['image/png', 'image/png', null],
  ['text/html', 'application/octet-stream', 'attachment'],
  ['image/svg+xml', 'application/octet-stream', 'attachment'],
])('%s comes back as %s', async (type, servedAs, disposition) => {
  const { url } = (await (await upload(type, '<script>')).json()) as { url: string };
  // Fetched without credentials: the address alone is enough to read a file.
  const served = await fetch(url);
  expect(await served.text()).toBe('<script>');
  const { headers } = served;
  // `<script>` has 8 characters of one byte each, hence the length.
  expect([headers.get('content-type'), headers.get('content-length')]).toEqual([servedAs, '8']);
  expect(headers.get('x-content-type-options')).toBe('nosniff');
  // Only the part before the first semicolon counts, as a file name may follow it.
  expect(headers.get('content-disposition')?.split(';')[0] ?? null).toBe(disposition);
});

it('takes nothing from strangers, and nothing too large', async () => {
  const stranger = await upload('image/png', 'x', { Authorization: 'Bearer nobody:1.x' });
  expect(stranger.status).toBe(401);
  // Before it is sent.
  const headers = { Authorization: authorization, 'Content-Length': LARGEST_FILE + 1 };
  const large = request(`${service.origin}/im/files`, { method: 'POST', headers });
  // Sends the headers alone. The answer must come from the declared length; a service that waited
  // for the body would let this test run into its timeout.
  large.flushHeaders();
  const [answer] = (await once(large, 'response')) as [IncomingMessage];
  expect(answer.statusCode).toBe(413);
  // The request was never ended, so its connection has to be closed by hand.
  large.destroy();
});

it('a picture that a phone could hardly draw is nobody’s portrait, and in chats a file', async () => {
  // 10,000 by 10,000 makes 100 million pixels, stated in a file of only 44 bytes: 16 of the head,
  // 8 of the size and 20 zeros.
  const size = Buffer.alloc(8);
  size.writeUInt32BE(10_000, 0);
  size.writeUInt32BE(10_000, 4);
  const head = Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex');
  const png = new Uint8Array(Buffer.concat([head, size, Buffer.alloc(20)]));
  // The upload itself succeeds. The picture is refused only where it is used.
  const { url: avatar } = (await (await upload('image/png', png)).json()) as { url: string };
  const anna = service.person('Anna Large');
  expect(() => service.im.as(anna, 'updateMyProfile', { avatar })).toThrow('smaller');
  const group = { name: 'Tea', type: TYPES.GRP_WORK, memberList: [] } as const;
  expect(() => service.im.as(anna, 'createGroup', { ...group, avatar })).toThrow('smaller');

  // The message claims a size of 1 by 1, so the refusal must come from the kept file and not from
  // the message.
  const image = { imageInfoArray: [{ type: 1, url: avatar, width: 1, height: 1 }] };
  const cover = { data: JSON.stringify({ coverUrl: avatar }), description: '', extension: '' };
  const file = { fileName: 'a.png', fileSize: 1, fileUrl: avatar };
  const bo = service.person('Bo');
  const send = (type: MessageType, payload: object, cloudCustomData = '') =>
    service.im.as(anna, 'sendMessage', {
      ...textTo(bo, ''),
      type,
      payload,
      cloudCustomData,
    } as never);
  expect(() => send(TYPES.MSG_IMAGE, image)).toThrow('as a file');
  expect(() => send(TYPES.MSG_CUSTOM, cover)).toThrow('as a file');
  // The same address, now in `cloudCustomData`, while the payload has none.
  expect(() => send(TYPES.MSG_CUSTOM, { data: '' }, cover.data)).toThrow('as a file');
  expect(send(TYPES.MSG_FILE, file)).toMatchObject({ payload: file });
});
