/*
 * Calls the core API over HTTP and checks its statuses, its answers and what the services have
 * kept. One set of services runs for the whole file, in the process of the tests, so accounts and
 * taken names carry over from one test to the next. `signUp` gives a test an account of its own,
 * and `call` sends JSON or a form with its token. Where the connection itself matters, tests write
 * their own requests, and some reach into `services.context` to make a step fail or to see what
 * HTTP does not show.
 */
import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { Agent, request, type IncomingMessage } from 'node:http';
import { fileURLToPath } from 'node:url';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { crc32 } from 'node:zlib';
import { fastify } from 'fastify';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { setClockAhead } from '@/local/control/clock';
import { paintPng } from '@/local/seed/painter';
import { startTestServices } from '@/local/testServices';
import { prepareCoreApi } from './coreApi';

const DAY_MS = 24 * 3600 * 1000;
const PASSWORD = 'three-blue-boats';
let services: Awaited<ReturnType<typeof startTestServices>>;
let origin = '';

beforeAll(async () => {
  services = await startTestServices();
  origin = services.settings.apiOrigin;
});
afterAll(() => services.end());
// The clock belongs to the shared services: left ahead, it would end sessions in the tests that
// follow.
afterEach(() => setClockAhead(0));

/** The members that these tests read; which of them an answer has depends on the path. */
interface Answer {
  /**
   * Some refusals give a list of messages, so readers of this member have to expect both forms.
   */
  message: string | string[];
  access_token: string;
  isNewUser: boolean;
  user: { id: number; imUserId: string };
  data: { imUserId: string; vornaId: string; url: string };
}
async function call(method: string, path: string, body?: object, token = '', language = 'en') {
  // A form goes without a content type of ours, because fetch has to write the boundary into it.
  // Without a body, JSON.stringify gives undefined, so a GET stays without one, as fetch demands.
  const isForm = body instanceof FormData;
  const response = await fetch(origin + path, {
    method,
    headers: {
      'X-App-Language': language,
      ...(token && { Authorization: `Bearer ${token}` }),
      ...(!isForm && { 'Content-Type': 'application/json' }),
    },
    body: isForm ? body : JSON.stringify(body),
  });
  return { status: response.status, body: (await response.json()) as Answer };
}

/**
 * Counts through the whole file, as an address that was used in an earlier test would be refused
 * with 409.
 */
let signUps = 0;
async function signUp(name = 'Ada') {
  const email = `person${(signUps += 1)}@example.com`;
  const form = { email, password: PASSWORD, name };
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

it.each([
  ['one account', (token: string) => `Bearer ${token}`],
  ['an invented sign-in for each', (_: string, at: number) => `Bearer invented ${at}`],
])('answers others between hundreds of questions from %s', async (_, signInOf) => {
  // A server of its own with the same preparation as the real one, so that a slow path can be
  // added to it.
  const server = fastify({ forceCloseConnections: true });
  await prepareCoreApi(server, services.settings, services.context.gate.callerOf);
  const [greedy, modest] = [(await signUp()).token, `Bearer ${(await signUp()).token}`];
  const answered: (string | undefined)[] = [];
  server.get('/', ({ headers }) => {
    answered.push(headers.authorization);
    const end = performance.now() + 5;
    // Blocks the only thread on purpose: 200 questions of 5 ms are a second of work, so the order
    // in which they are answered becomes visible.
    while (performance.now() < end);
    return {};
  });
  const address = await server.listen();
  const ask = async (Authorization: string) => {
    const asked = request(address, { agent: false, headers: { Authorization } }).end();
    const [answer] = (await once(asked, 'response')) as [IncomingMessage];
    await once(answer.resume(), 'end');
  };
  // In the second case each question has another sign-in, so taking turns by the header alone
  // would make 200 callers of one flood.
  const flood = Array.from({ length: 200 }, (_, at) => ask(signInOf(greedy, at)));
  await ask(modest);
  // The modest question is answered by now, so the index cannot be -1. It came after all 200 were
  // sent, yet fewer than half may go before it.
  expect(answered.indexOf(modest)).toBeLessThan(100);
  await Promise.all(flood);
  await server.close();
});

it('guessing many passwords at once keeps nobody else waiting', async () => {
  let tried = 0;
  // All hundred are sent without waiting for one another. A 400 means that the password was tried,
  // a 429 that the guess was turned away before.
  const guesses = Array.from({ length: 100 }, async (_, at) => {
    const form = { email: `nobody${at}@example.com`, password: PASSWORD };
    const { status } = await call('POST', '/user-api/auth/email/login', form);
    if (status === 400) tried += 1;
    return status;
  });
  const newcomer = { email: 'newcomer@example.com', password: PASSWORD, name: 'Nell\n\nNovak' };
  // The fingerprint sets her apart from the guesses, which send none.
  const welcome = await fetch(`${origin}/user-api/auth/email/register`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'X-Device-Fingerprint': 'her own' },
    body: JSON.stringify(newcomer),
  });
  // A name is one line, or it would end the sentences in which it stands.
  expect(await welcome.json()).toMatchObject({ user: { name: 'Nell Novak' } });
  await Promise.any(guesses);
  // Reading a file takes a thread of Node's pool. If the guesses had filled the pool, this would
  // wait behind them and `tried` would rise meanwhile.
  await readFile(fileURLToPath(import.meta.url));
  expect(tried).toBeLessThan(20);
  expect(await Promise.all(guesses)).toContain(429);
});

it('finds a person by every form of their id, but lets no stranger count through everybody', async () => {
  const { id, imUserId, token } = await signUp();
  // Puts hyphens after 8, 12, 16 and 20 characters, which is the usual way to write a UUID.
  const uuid = imUserId.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
  for (const form of [String(id), imUserId, imUserId.toUpperCase(), uuid]) {
    const { body } = await call('GET', `/api/auth/user/${form}`, undefined, token);
    expect([form, body.data.imUserId]).toEqual([form, imUserId]);
  }
  // Numbers can be counted up, so without a token neither path may answer to one. A search by
  // public id does work without a token, as a later test shows.
  const counted = [`/api/auth/user/${id}`, `/user-api/auth/search?keyword=${id}`];
  for (const path of counted) expect((await call('GET', path)).status).toBe(401);
});

// The refused public ids vary in capitals and even put a zero for an o, so a plain comparison with
// a list of words would not pass. The password for the address in use has eight characters, so
// that its length is not what gets refused.
it.each([
  ['a wrong password', 'POST', '/user-api/auth/email/login', { password: 'four-red-cars' }, 400],
  ['an address in use', 'POST', '/user-api/auth/email/register', { password: 'x'.repeat(8) }, 409],
  ['a short password', 'POST', '/user-api/auth/email/register', { password: 'short' }, 400],
  ['a question without a token', 'GET', '/api/im/usersig', undefined, 401],
  ['a public id in a wrong form', 'PATCH', '/api/user/vorna-id', { vornaId: '1ab' }, 400],
  [
    'a public id that is a word of our links',
    'PATCH',
    '/api/user/vorna-id',
    { vornaId: 'Invite' },
    409,
  ],
  [
    'a public id that poses as our support',
    'PATCH',
    '/api/user/vorna-id',
    { vornaId: 'Vorna_Help' },
    409,
  ],
  ['one of our staff', 'PATCH', '/api/user/vorna-id', { vornaId: 'v0rna_staff' }, 409],
  ['a repeated parameter', 'GET', '/api/user/vorna-id/check?vornaId=a&vornaId=b', undefined, 400],
])('refuses %s', async (_what, method, path, fields, status) => {
  const { email, token } = await signUp();
  // The address of the fresh account makes the second case a duplicate; the fields of a case
  // overwrite the defaults. A GET has no fields and so gets no body.
  const body = fields && { email, name: 'Ada', ...fields };
  const answer = await call(method, path, body, method === 'PATCH' ? token : '');
  expect(answer.status).toBe(status);
  // Joins a single message and a list alike: a refusal has to say something.
  expect([answer.body.message].flat().join()).not.toBe('');
});

it('lets a public id change once a month', async () => {
  const { email, token } = await signUp();
  const choose = (vornaId: string) => call('PATCH', '/api/user/vorna-id', { vornaId }, token);
  const first = await choose('ada_first');
  // The phone asks again where the answer was lost.
  expect(await choose('ada_first')).toEqual(first);
  // Asking for the same id again is no change, but another id is refused from the first day on.
  // The count of 2 at the end confirms that the repetition was not counted.
  expect([first.status, (await choose('ada_second')).status]).toEqual([200, 403]);
  // One day short of thirty and one day past it: the two sides of the limit.
  setClockAhead(29 * DAY_MS);
  expect((await choose('ada_second')).status).toBe(403);
  setClockAhead(31 * DAY_MS);
  // The session has ended by then too.
  const { body } = await call('POST', '/user-api/auth/email/login', { email, password: PASSWORD });
  const later = { vornaId: 'ada_second' };
  const changed = await call('PATCH', '/api/user/vorna-id', later, body.access_token);
  expect(changed.body.data).toMatchObject({ vornaId: 'ada_second', modifyCount: 2 });
});

// The order of the first two cases matters: the first takes the plain id, so the second, of the
// same name, gets six digits behind it. A name without Latin letters falls back to a common
// beginning.
it.each([
  ['Émma Müller', /^emma_muller$/],
  ['Émma Müller', /^emma_muller_\d{6}$/],
  ['Ada', /^ada_\d{6}$/],
  ['007 陈文静 ✨', /^vorna_\d{6}$/],
])('%s can be found from the first moment by an id like %s', async (name, form) => {
  const { imUserId, token } = await signUp(name);
  const { body } = await call('GET', '/api/auth/me', undefined, token);
  const { vornaId } = body.data;
  expect(vornaId).toMatch(form);
  const found = await call('GET', `/user-api/auth/search?keyword=${vornaId}`);
  expect(found.body.data).toMatchObject({ found: true, user: { imUserId } });
});

it('keeps a picture whole or refuses it', async () => {
  const { token } = await signUp();
  const upload = (bytes: Uint8Array, type = 'image/png') => {
    const form = new FormData();
    form.append('file', new Blob([Buffer.from(bytes)], { type }), 'a');
    return call('POST', '/api/user/upload-image', form, token);
  };
  // The limit itself is still accepted, and one byte more gives 413.
  const largest = 20 * 1024 * 1024;
  const picture = pngOf(largest);
  const { body } = await upload(picture);
  const kept = await (await fetch(body.data.url)).arrayBuffer();
  expect(kept.byteLength).toBe(largest);
  const small = pngOf(1024 * 1024);
  const damaged = Buffer.from(small);
  // The middle lies in the long comment, which is zero there. The size and the order of the chunks
  // stay right, so just the checksum can tell the damage.
  damaged[small.length / 2] = 7;
  // In order: too large, cut in half, damaged, no picture at all, and a good picture under a type
  // that is not taken.
  const refused = [
    await upload(pngOf(largest + 1)),
    await upload(small.subarray(0, small.length / 2)),
    await upload(damaged),
    await upload(Buffer.from('hello'), 'image/jpeg'),
    await upload(small, 'image/svg+xml'),
  ];
  expect(refused.map(({ status }) => status)).toEqual([413, 400, 400, 400, 400]);
});

it('answers the next question on the connection of a refused upload', async () => {
  const { token } = await signUp();
  // With one socket at most, the second question has to wait for the connection of the upload.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 });
  const ask = async (method: string, path: string, type = '', body = Buffer.alloc(0)) => {
    const headers = { Authorization: `Bearer ${token}`, 'Content-Type': type };
    const asked = request(origin + path, { agent, method, headers }).end(body);
    const [answer] = (await once(asked, 'response')) as [IncomingMessage];
    // The agent gets its socket back after the answer has been read to its end; unread, it would
    // hold up the next question.
    answer.resume();
    return answer.statusCode;
  };
  const end = Buffer.from('\r\n--b--\r\n');
  // Two megabytes above the limit, so the refusal is due while part of the form is still to come.
  const upload = Buffer.concat([PICTURE_HEAD, Buffer.alloc(22 * 1024 * 1024), end]);
  const form = 'multipart/form-data; boundary=b';
  expect(await ask('POST', '/api/user/upload-image', form, upload)).toBe(413);
  expect(await ask('GET', '/api/auth/me')).toBe(200);
  agent.destroy();
});

/**
 * The beginning of a form up to where the bytes of the file start, written by hand so that a test
 * can stop anywhere. It must stay above the table that follows, which reads it while the file
 * loads; the test before reads it later, when it runs.
 */
const PICTURE_HEAD = Buffer.from(
  '--b\r\nContent-Disposition: form-data; name="file"; filename="a"\r\nContent-Type: image/png\r\n\r\n',
);

// Sixty bytes end within the first header line, in the name of the file. The other body has its
// whole head but no closing boundary.
it.each([
  ['in its head', PICTURE_HEAD.subarray(0, 60)],
  ['in its file', Buffer.concat([PICTURE_HEAD, Buffer.alloc(100_000)])],
])('a form that ends %s is the fault of who sent it', async (_, body) => {
  const { token } = await signUp();
  // The request arrives complete, with its right length; it is the form inside that breaks off. So
  // this is a 400, unlike a broken connection.
  const answer = await fetch(`${origin}/api/user/upload-image`, {
    method: 'POST',
    headers: {
      Authorization: `Bearer ${token}`,
      'Content-Type': 'multipart/form-data; boundary=b',
    },
    body: new Uint8Array(body),
  });
  expect(answer.status).toBe(400);
});

it('an upload whose connection breaks is no failure of the service', async () => {
  const { token } = await signUp();
  // The services run in this process, so a failure that they report would show up here.
  const said = vi.spyOn(console, 'error').mockReturnValue();
  const headers = {
    Authorization: `Bearer ${token}`,
    'Content-Type': 'multipart/form-data; boundary=b',
  };
  const upload = request(`${origin}/api/user/upload-image`, { method: 'POST', headers });
  upload.on('error', () => undefined);
  const begin = Buffer.concat([PICTURE_HEAD, Buffer.alloc(100_000)]);
  // Waits until the bytes are handed over, but does not end the request, so the service keeps
  // waiting for more.
  await new Promise((sent) => void upload.write(begin, sent));
  // The service has read the beginning by the time it answers this.
  await signUp();
  upload.destroy();
  // Another round trip gives the service time to notice the broken connection before the log is
  // checked.
  await signUp();
  expect(said).not.toHaveBeenCalled();
  said.mockRestore();
});

it('pictures that almost arrive fill no memory', async () => {
  const { token } = await signUp();
  // Just below the limit of 20 MiB, so none of these can be refused for its size. It is allocated
  // before the first measurement and shared by all uploads, so it does not count in the
  // difference.
  const most = Buffer.alloc(19 * 1024 * 1024);
  setFlagsFromString('--expose-gc');
  // The flag comes after the start of Node, so `gc` is missing in the present context; a new
  // context has it.
  const collect = runInNewContext('gc') as () => void;
  const held = () => {
    // Collects first, so that buffers nobody holds any more are not counted.
    collect();
    return process.memoryUsage().arrayBuffers;
  };
  const before = held();
  const uploads = Array.from({ length: 8 }, () =>
    request(`${origin}/api/user/upload-image`, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${token}`,
        'Content-Type': 'multipart/form-data; boundary=b',
      },
    }).on('error', () => undefined),
  );
  await Promise.all(
    uploads.map((upload) => {
      upload.write(PICTURE_HEAD);
      return new Promise((sent) => void upload.write(most, sent));
    }),
  );
  // Eight uploads of 19 MiB are 152 MiB. Less than 50 may remain, so the unfinished files cannot
  // all be waiting in memory.
  expect(held() - before).toBeLessThan(50 * 1024 * 1024);
  uploads.forEach((upload) => upload.destroy());
});

/** A small picture with so long a comment in it. */
function pngOf(size: number): Buffer {
  const picture = paintPng(() => [200, 100, 50], 4, 4);
  // A whole PNG chunk: four bytes of length, four of type, the text and four of checksum. The
  // length counts just the text, hence the 12 taken off.
  const comment = Buffer.alloc(size - picture.length);
  comment.writeUInt32BE(comment.length - 12);
  comment.write('tEXt', 4);
  comment.writeUInt32BE(crc32(comment.subarray(4, -4)), comment.length - 4);
  // The last 12 bytes of a PNG are its end chunk, so the comment goes before them. The sum is
  // exactly `size`.
  return Buffer.concat([picture.subarray(0, -12), comment, picture.subarray(-12)]);
}

it('signs a wallet in by a fresh signature only, and lets it start anew after a deletion', async () => {
  const wallet = privateKeyToAccount(generatePrivateKey());
  const walletAddress = wallet.address;
  // Asks for a text, lets `change` alter it and signs the result. The signature thus always fits
  // the message, and a refusal must come from the text itself.
  const signed = async (purpose = 'login', change = (text: string) => text, language = 'en') => {
    const asked = { walletAddress, purpose };
    const { body } = await call('POST', '/user-api/auth/wallet/nonce', asked, '', language);
    const message = change(String(body.message));
    return { walletAddress, message, signature: await wallet.signMessage({ message }) };
  };
  const verify = (proof: object) => call('POST', '/user-api/auth/wallet/verify', proof);

  const proof = await signed();
  // Anybody may ask for a text for this wallet; the owner's stays good.
  await signed();
  const first = await verify(proof);
  expect(first.body.isNewUser).toBe(true);
  // The same proof a second time: a text is used up by its first success.
  expect((await verify(proof)).status).toBe(401);
  // Relies on a nonce that begins with 1; otherwise the text would stay as issued and be accepted.
  const later = (text: string) => text.replace('Nonce: 1', 'Nonce: 2');
  // One was issued for another purpose, the other was never issued in this form, though the wallet
  // signed both.
  for (const other of [await signed('bind'), await signed('login', later)]) {
    expect((await verify(other)).status).toBe(401);
  }
  const stranger = privateKeyToAccount(generatePrivateKey());
  const { message } = await signed();
  // The text is good and still unused, but the key is not that of the wallet.
  const forged = await stranger.signMessage({ message });
  expect((await verify({ walletAddress, message, signature: forged })).status).toBe(401);
  expect((await verify(await signed())).body.isNewUser).toBe(false);

  await call('POST', '/api/user/account/delete', { confirm: true }, first.body.access_token);
  const inChinese = await signed('login', undefined, 'zh');
  expect(inChinese.message).toMatch(/^登录/);
  // After the deletion the same wallet counts as new, and the Chinese text is verified like the
  // English one.
  const again = await verify(inChinese);
  expect([again.status, again.body.isNewUser]).toEqual([200, true]);
});

it('a sign-up that ends in its middle leaves the address free', async () => {
  const { sessions } = services.context.gate;
  const { setPassword } = sessions;
  const form = { email: 'late@example.com', password: PASSWORD, name: 'Late' };
  const register = () => call('POST', '/user-api/auth/email/register', form);
  // Makes the sign-up fail at the password. An address kept by the half-made account would turn
  // the second attempt into a 409.
  sessions.setPassword = () => {
    throw new Error('The power is gone');
  };
  expect((await register()).status).toBe(500);
  sessions.setPassword = setPassword;
  expect((await register()).status).toBe(200);
});

it('an account goes as a whole or not at all, so that no group is left without its owner', async () => {
  const { gate, im } = services.context;
  const { token, imUserId } = await signUp();
  const friend = await signUp('Bea');
  const memberList = [{ userID: friend.imUserId }];
  const { groupID } = im.groups.create(imUserId, { name: 'Tea', type: 'Public', memberList });
  // Asks as the friend, who is still a member when the owner is gone.
  const ownerOfTea = () => im.groups.get(friend.imUserId, groupID).ownerID;
  const leave = () => call('POST', '/api/user/account/delete', { confirm: true }, token);
  const { release } = gate.wallets;
  // Lets a step of the deletion fail. The group must then still have its old owner, whether it was
  // not yet touched or was set back.
  gate.wallets.release = () => {
    throw new Error('The power is gone');
  };
  expect((await leave()).status).toBe(500);
  gate.wallets.release = release;
  expect(ownerOfTea()).toBe(imUserId);
  expect((await leave()).status).toBe(200);
  // The remaining member inherits the group.
  expect(ownerOfTea()).toBe(friend.imUserId);
});

it('wrong passwords of others do not lock the owner out', async () => {
  const { email } = await signUp();
  const signIn = (password: string, device: string) =>
    fetch(`${origin}/user-api/auth/email/login`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-Device-Fingerprint': device },
      body: JSON.stringify({ email, password }),
    }).then(({ status }) => status);
  // This success makes the device known for the account, which matters below.
  expect(await signIn(PASSWORD, 'mine')).toBe(200);
  const guesses = await Promise.all(
    Array.from({ length: 12 }, (_, at) => signIn('guess', `other ${at}`)),
  );
  // Each guess comes from another device, so the limit must count them together by the address.
  expect(guesses).toContain(429);
  // Both passwords are right. The known device gets in, while a strange one is held back by the
  // guesses.
  expect([await signIn(PASSWORD, 'mine'), await signIn(PASSWORD, 'other')]).toEqual([200, 429]);
});

it('the end of a session ends its chat credentials', async () => {
  const { token, email, imUserId } = await signUp();
  const { im } = services.context;
  const credentials = im.issueUserSig(imUserId);
  // Throws if the credentials are not valid, so this shows that they were good before the end.
  im.authenticate(credentials);
  await call('POST', `/control/accounts/${email}/end`, {});
  expect(() => im.authenticate(credentials)).toThrow();
  expect((await call('GET', '/api/im/usersig', undefined, token)).status).toBe(401);
  // Ending a session does not close the account: newly issued credentials are accepted again.
  im.authenticate(im.issueUserSig(imUserId));
});

it('nobody becomes a friend of themselves', async () => {
  const { token, id, imUserId } = await signUp();
  // The own number and the own id in capitals: both have to be resolved to an account before they
  // are compared.
  for (const friendUserId of [String(id), imUserId.toUpperCase()]) {
    const answer = await call('POST', '/api/im/friend/add', { friendUserId }, token);
    expect(answer.status).toBe(400);
  }
  expect(services.context.im.as(imUserId, 'getFriends', null)).toEqual([]);
});

it('whether somebody is new is known here, not told by them', async () => {
  const [inviter, invitee] = [await signUp(), await signUp()];
  // The first eight characters of the id serve as the invitation code.
  const code = inviter.imUserId.slice(0, 8);
  const bind = () =>
    call('POST', '/api/task-center/invite/bind', { code, isNewUser: true }, invitee.token);
  // The claim to be new stays the same in both calls; just the clock differs. Eight days after the
  // sign-up it is refused, on the first day it is accepted.
  setClockAhead(8 * DAY_MS);
  expect((await bind()).status).toBe(400);
  setClockAhead(0);
  expect((await bind()).body.data).toMatchObject({ status: 'bound' });
});
