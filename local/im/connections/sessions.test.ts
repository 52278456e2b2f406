import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { startTestService, textTo, type TestService } from '@/local/im/testService';

let service: TestService;
let anna: string;
let bo: string;

beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service.end());
beforeEach(() => {
  [anna, bo] = [service.person('Anna'), service.person('Bo')];
});

const kicks = (line: Awaited<ReturnType<TestService['line']>>) =>
  line.events('kicked').map(({ reason }) => reason);

it('a phone that was away while a tablet signed in stays out when it comes back', async () => {
  const phone = await service.line(anna, 'phone');
  const { upTo } = await phone.login;
  phone.leave();
  const tablet = await service.line(anna, 'tablet');
  await tablet.login;

  const returned = await service.line(anna, 'phone', upTo);
  await expect(returned.login).rejects.toThrow();
  expect(kicks(returned)).toEqual(['multipleDevice']);
  await expect(tablet.ask('getFriends', null)).resolves.toEqual([]);

  // Signing in anew is another matter.
  await (
    await service.line(anna, 'phone')
  ).login;
  await tablet.isClosed;
  expect(kicks(tablet)).toEqual(['multipleDevice']);
});

it('somebody signed out while away learns it on return, until they sign in again', async () => {
  const phone = await service.line(anna, 'phone');
  const { upTo } = await phone.login;
  phone.leave();
  service.im.kick(anna, 'REST_API_Kick');
  const returned = await service.line(anna, 'phone', upTo);
  await expect(returned.login).rejects.toThrow();
  expect(kicks(returned)).toEqual(['REST_API_Kick']);
  await expect((await service.line(anna, 'phone')).login).resolves.toMatchObject({ isGap: false });
});

it('a suspended account is signed out at once and can not come in', async () => {
  const phone = await service.line(anna, 'phone');
  await phone.login;
  const { id = 0 } = service.accounts.byImUserId(anna) ?? {};
  service.accounts.update(id, { status: 'suspended' });
  await phone.isClosed;
  expect(kicks(phone)).toEqual(['REST_API_Kick']);
  await expect((await service.line(anna, 'phone')).login).rejects.toMatchObject({ code: 70107 });
});

it('a kicked phone that keeps its socket open is not listened to any more', async () => {
  const phone = await service.line(anna, 'phone');
  await phone.login;
  phone.socket.pause();
  service.im.kick(anna, 'multipleAccount');
  const late = phone.ask('sendMessage', textTo(bo, 'still me'));
  phone.socket.resume();
  await expect(late).rejects.toThrow();
  expect(service.im.as(bo, 'getConversations', {}).conversationList).toEqual([]);
});

it('wherever the line breaks among the news of one change, the rest comes later', async () => {
  const phone = await service.line(anna, 'phone');
  const { upTo: start } = await phone.login;
  service.im.people.requestFriend(bo, anna);
  service.im.sendText(bo, anna, 'hello');
  await expect.poll(() => phone.heard.at(-1)?.upTo).toBeDefined();
  const told = phone.heard.map(({ event }) => event.type);
  expect(told).toEqual(expect.arrayContaining(['friends', 'messages', 'conversations']));
  phone.leave();

  for (let received = 0; received <= told.length; received += 1) {
    const frames = phone.heard.slice(0, received);
    const known = frames.reduce((upTo, frame) => frame.upTo ?? upTo, start);
    const returned = await service.line(anna, 'phone', known);
    await returned.login;
    await returned.ask('getFriends', null);
    const all = [...frames, ...returned.heard].map(({ event }) => event.type);
    expect(new Set(all), `after ${received} frames`).toEqual(new Set(told));
    returned.leave();
  }
});

it('a phone that has missed more than its line can bring reads it page by page', async () => {
  const phone = await service.line(anna, 'phone');
  const { upTo } = await phone.login;
  phone.leave();
  const cloudCustomData = 'x'.repeat(20_000);
  for (let at = 0; at < 101; at += 1) {
    service.im.as(bo, 'sendMessage', { ...textTo(anna, 'hi'), cloudCustomData });
  }
  const returned = await service.line(anna, 'phone', upTo);
  await expect(returned.login).resolves.toMatchObject({ isGap: true });
});

it('whoever comes back without end is told everything a few times only, and fills no memory', async () => {
  const phone = await service.line(anna, 'phone');
  const { upTo } = await phone.login;
  const cloudCustomData = 'x'.repeat(20_000);
  for (let at = 0; at < 50; at += 1) {
    service.im.as(bo, 'sendMessage', { ...textTo(anna, 'hi'), cloudCustomData });
  }
  const gaps = [];
  const ends: Promise<unknown>[] = [];
  for (let at = 0; at < 20; at += 1) {
    const line = await service.line(anna, 'phone', upTo);
    gaps.push((await line.login).isGap);
    ends.push(new Promise((resolve) => line.socket.once('close', resolve)));
  }
  expect(gaps.filter((isGap) => !isGap)).toHaveLength(10);
  // Terminated, not closed: a client that reads nothing would never answer a close.
  const CUT = 1006;
  expect(new Set(await Promise.all(ends.slice(0, -1)))).toEqual(new Set([CUT]));
});

it('a phone that knows more than the store reads everything anew', async () => {
  const phone = await service.line(anna, 'phone');
  const { upTo } = await phone.login;
  phone.leave();
  const returned = await service.line(anna, 'phone', upTo + 1000);
  await expect(returned.login).resolves.toMatchObject({ isGap: true });
});

it.each([
  ['no JSON', 'hello', 10004],
  ['a call before the login', '{"id":1,"call":"getFriends"}', 70001],
])('%s is answered with a refusal', async (_what, text, code) => {
  const socket = new WebSocket(`${service.origin.replace('http', 'ws')}/im`);
  socket.once('open', () => socket.send(text));
  const data = await new Promise((resolve) => socket.once('message', resolve));
  expect(JSON.parse(String(data))).toMatchObject({ code });
  socket.close();
});

it('unpacks no more for strangers than a greeting takes', async () => {
  const socket = new WebSocket(`${service.origin.replace('http', 'ws')}/im`, {
    perMessageDeflate: { threshold: 0 },
  });
  const ended = new Promise((resolve) => socket.once('close', resolve));
  socket.once('open', () => socket.send('a'.repeat(1024 * 1024)));
  const TOO_BIG = 1009;
  await expect(ended).resolves.toBe(TOO_BIG);

  const phone = await service.line(anna, 'phone');
  await phone.login;
  const long = phone.ask('sendMessage', textTo(bo, 'a'.repeat(1024 * 1024)));
  await expect(long).rejects.toMatchObject({ message: 'This is too large' });
});

it.each([
  ['of every object', 'constructor'],
  ['without its fields', 'getMessages'],
])('a call %s is answered with a refusal', async (_what, call) => {
  const phone = await service.line(anna, 'phone');
  await phone.login;
  await expect(phone.ask(call as 'getMessages', {} as never)).rejects.toMatchObject({
    code: 10004,
  });
});

it('a line to anywhere else is closed, and harms nobody', async () => {
  const socket = new WebSocket(`${service.origin.replace('http', 'ws')}//`);
  await new Promise((resolve) => socket.once('error', resolve));
  await expect((await service.line(anna, 'phone')).login).resolves.toBeDefined();
});
