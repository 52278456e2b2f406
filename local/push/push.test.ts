/*
 * Plays a push from an undelivered chat message to the request for Firebase, with a real test
 * service and a stubbed fetch. A key made on the spot goes into a temporary account file, which
 * createFirebase reads. The single test moves one push address between two people and checks after
 * each step which messages went out. Its steps build on each other, as sent and status carry over.
 */
import { generateKeyPairSync } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { decodeJwt } from 'jose';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startTestService, textTo, type TestService } from '@/local/im/testService';
import { createFirebase } from './firebase';
import { notifyAway } from './notifyAway';

const folder = mkdtempSync(join(tmpdir(), 'vorna-push-'));
const file = join(folder, 'account.json');
const DOOR = 'https://accounts.example/token';
let service: TestService;

beforeAll(async () => {
  service = await startTestService();
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
  const private_key = privateKey.export({ type: 'pkcs8', format: 'pem' });
  const own = { project_id: 'vorna', client_email: 'us@vorna.example', token_uri: DOOR };
  writeFileSync(file, JSON.stringify({ ...own, private_key }));
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await service.end();
  rmSync(folder, { recursive: true });
});

it('a message reaches the closed phone of whoever is signed in there, until they are not', async () => {
  const [anna, bo, cem] = ['Anna', 'Bo', 'Cem'].map(service.person) as [string, string, string];
  const sent: { token: string; data: Record<string, string> }[] = [];
  let status = 200;
  // Stands in for both servers: DOOR hands out the token, and any other address has to be that of
  // the message. It reads status at each call, so the test can change the answer midway.
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
    if (url === DOOR) {
      const claims = decodeJwt(String((request.body as URLSearchParams).get('assertion')));
      expect(claims).toMatchObject({ iss: 'us@vorna.example', aud: DOOR });
      return Response.json({ access_token: 'permit', expires_in: 3600 });
    }
    expect(url).toBe('https://fcm.googleapis.com/v1/projects/vorna/messages:send');
    expect(request.headers).toMatchObject({ Authorization: 'Bearer permit' });
    // Noted before the answer is given, so a message that gets a 404 is listed in sent as well.
    sent.push(JSON.parse(String(request.body)).message);
    return new Response('{}', { status });
  });
  const stop = notifyAway(service.im, createFirebase(file));
  const say = (to: string, text: string) => service.im.as(anna, 'sendMessage', textTo(to, text));
  const texts = () => sent.map(({ data }) => data.message);
  // Signs in, sets a push address if one is given, and leaves. 'here' is said while the phone is
  // connected and must cause no push. Waiting until the user is offline matters, since a message
  // said earlier could still reach the open line.
  const visit = async (user: string, device: string, token?: string) => {
    const phone = await service.line(user, device);
    await phone.login;
    if (token !== undefined) await phone.ask('setPushToken', { token });
    say(user, 'here');
    phone.leave();
    await vi.waitFor(() => expect(service.im.isOnline(user)).toBe(false));
  };

  await visit(bo, 'phone', 'address');
  say(bo, 'away [TUIEmoji_Smile]');
  await expect
    .poll(() => sent)
    .toEqual([
      expect.objectContaining({
        token: 'address',
        data: {
          ...{ title: 'Anna', message: 'away 🙂', channelId: 'messages', tag: `C2C${anna}` },
          body: JSON.stringify({ conversationID: `C2C${anna}` }),
        },
      }),
    ]);
  // Cem signs in on the same phone.
  await visit(cem, 'phone', 'address');
  // The address now belongs to Cem, so this message must not show up in sent.
  say(bo, 'elsewhere');
  status = 404;
  say(cem, 'to a phone without the app');
  // The 404 makes send answer 'gone', and notifyAway then drops the address.
  await expect.poll(() => service.im.pushTokenOf(cem)).toBe('');
  expect(texts()).toEqual(['away 🙂', 'to a phone without the app']);
  // A phone that has not said its own address doesn't keep that of the former one.
  await visit(bo, 'phone', 'address');
  await visit(bo, 'another phone');
  say(bo, 'to nobody');
  await visit(cem, 'phone', 'address');
  say(cem, 'last');
  // That nothing was sent can't be waited for, so 'last' serves as a marker: once it has arrived,
  // 'to nobody' would have to be there too. slice(2) skips the two texts checked above.
  await expect.poll(() => texts().slice(2)).toEqual(['last']);
  stop();
});
