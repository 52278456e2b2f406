import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { setClockAhead } from '@/local/control/clock';
import { startTestServices } from '@/local/testServices';

const DAY_MS = 24 * 3600 * 1000;
const PASSWORD = 'three-blue-boats';
let services: Awaited<ReturnType<typeof startTestServices>>;
let origin = '';

beforeAll(async () => {
  services = await startTestServices();
  origin = services.settings.apiOrigin;
});
afterAll(() => services.end());
afterEach(() => setClockAhead(0));

/** The members that these tests read; which of them an answer has depends on the path. */
interface Answer {
  message: string | string[];
  access_token: string;
  isNewUser: boolean;
  user: { id: number; imUserId: string };
  data: { imUserId: string; url: string };
}
async function call(method: string, path: string, body?: object, token = '') {
  const isForm = body instanceof FormData;
  const response = await fetch(origin + path, {
    method,
    headers: {
      ...(token && { Authorization: `Bearer ${token}` }),
      ...(!isForm && { 'Content-Type': 'application/json' }),
    },
    body: isForm ? body : JSON.stringify(body),
  });
  return { status: response.status, body: (await response.json()) as Answer };
}

let signUps = 0;
async function signUp() {
  const email = `person${(signUps += 1)}@example.com`;
  const form = { email, password: PASSWORD, name: 'Ada' };
  const { body } = await call('POST', '/user-api/auth/email/register', form);
  return { email, token: body.access_token, ...body.user };
}

it('knows who signed up until the session expires', async () => {
  const { token, imUserId } = await signUp();
  const me = () => call('GET', '/user-api/auth/me', undefined, token);
  expect(await me()).toMatchObject({ status: 200, body: { code: 0, data: { imUserId } } });
  setClockAhead(31 * DAY_MS);
  expect((await me()).status).toBe(401);
});

it('finds a person by every form of their id', async () => {
  const { id, imUserId } = await signUp();
  const uuid = imUserId.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
  for (const form of [String(id), imUserId, imUserId.toUpperCase(), uuid]) {
    const { body } = await call('GET', `/api/auth/user/${form}`);
    expect([form, body.data.imUserId]).toEqual([form, imUserId]);
  }
});

it.each([
  ['a wrong password', 'POST', '/user-api/auth/email/login', { password: 'four-red-cars' }, 400],
  ['an address in use', 'POST', '/user-api/auth/email/register', { password: 'x'.repeat(8) }, 409],
  ['a short password', 'POST', '/user-api/auth/email/register', { password: 'short' }, 400],
  ['a question without a token', 'GET', '/api/im/usersig', undefined, 401],
  ['a public id in a wrong form', 'PATCH', '/api/user/vorna-id', { vornaId: '1ab' }, 400],
  ['a repeated parameter', 'GET', '/api/user/vorna-id/check?vornaId=a&vornaId=b', undefined, 400],
])('refuses %s', async (_what, method, path, fields, status) => {
  const { email, token } = await signUp();
  const body = fields && { email, name: 'Ada', ...fields };
  const answer = await call(method, path, body, method === 'PATCH' ? token : '');
  expect(answer.status).toBe(status);
  expect([answer.body.message].flat().join()).not.toBe('');
});

it('lets a public id change once a month', async () => {
  const { email, token } = await signUp();
  const choose = (vornaId: string) => call('PATCH', '/api/user/vorna-id', { vornaId }, token);
  const statuses = [
    await choose('ada_first'),
    await choose('ada_second'),
    await choose('ada_third'),
  ];
  expect(statuses.map(({ status }) => status)).toEqual([200, 200, 403]);
  setClockAhead(29 * DAY_MS);
  expect((await choose('ada_third')).status).toBe(403);
  setClockAhead(31 * DAY_MS);
  // The session has ended by then too.
  const { body } = await call('POST', '/user-api/auth/email/login', { email, password: PASSWORD });
  const later = { vornaId: 'ada_third' };
  const changed = await call('PATCH', '/api/user/vorna-id', later, body.access_token);
  expect(changed.body.data).toMatchObject({ vornaId: 'ada_third', modifyCount: 2 });
});

it('keeps a picture whole or refuses it', async () => {
  const { token } = await signUp();
  const upload = (type: string, size: number) => {
    const form = new FormData();
    form.append('file', new Blob([new Uint8Array(size).fill(7)], { type }), 'a');
    return call('POST', '/api/user/upload-image', form, token);
  };
  const largest = 20 * 1024 * 1024;
  const { body } = await upload('image/png', largest);
  const kept = await (await fetch(body.data.url)).arrayBuffer();
  expect(kept.byteLength).toBe(largest);
  expect((await upload('image/png', largest + 1)).status).toBe(413);
  expect((await upload('image/png', largest * 1.5)).status).toBe(413);
  expect((await upload('image/svg+xml', largest)).status).toBe(400);
});

it('signs a wallet in by a fresh signature only, and lets it start anew after a deletion', async () => {
  const wallet = privateKeyToAccount(generatePrivateKey());
  const walletAddress = wallet.address;
  const signed = async () => {
    const { body } = await call('POST', '/user-api/auth/wallet/nonce', { walletAddress });
    const message = String(body.message);
    return { walletAddress, message, signature: await wallet.signMessage({ message }) };
  };
  const verify = (proof: object) => call('POST', '/user-api/auth/wallet/verify', proof);

  const proof = await signed();
  const first = await verify(proof);
  expect(first.body.isNewUser).toBe(true);
  expect((await verify(proof)).status).toBe(401);
  const stranger = privateKeyToAccount(generatePrivateKey());
  const { message } = await signed();
  const forged = await stranger.signMessage({ message });
  expect((await verify({ walletAddress, message, signature: forged })).status).toBe(401);
  expect((await verify(await signed())).body.isNewUser).toBe(false);

  await call('POST', '/api/user/account/delete', { confirm: true }, first.body.access_token);
  const again = await verify(await signed());
  expect([again.status, again.body.isNewUser]).toEqual([200, true]);
});

it('a sign-up that ends in its middle leaves the address free', async () => {
  const { sessions } = services.context.gate;
  const { setPassword } = sessions;
  const form = { email: 'late@example.com', password: PASSWORD, name: 'Late' };
  const register = () => call('POST', '/user-api/auth/email/register', form);
  sessions.setPassword = () => {
    throw new Error('The power is gone');
  };
  expect((await register()).status).toBe(500);
  sessions.setPassword = setPassword;
  expect((await register()).status).toBe(200);
});
