import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import config from '@/app.config';
import { startServices } from '@/local/services';
import { readSettings } from '@/local/settings';
import { threeFreePorts } from '@/local/testServices';
import { Phone, readScripts } from './phone';

const PEOPLE = '/user-api/auth/local-people';
const BUILT = `${process.env.VORNA_ANDROID_BUILD}/_expo/static/js/android`;

const folder = mkdtempSync(join(tmpdir(), 'vorna-android-'));
let services: Awaited<ReturnType<typeof startServices>>;
let manifest: object;
let scripts: Awaited<ReturnType<typeof readScripts>>;
let people: Record<'maya' | 'leo', { imUserId: string; session: SignedIn }>;
interface SignedIn {
  access_token: string;
}

async function ask(path: string, body?: object, token = '') {
  const headers = {
    ...{ 'Content-Type': 'application/json', 'X-Device-Fingerprint': 'page' },
    ...(token && { Authorization: `Bearer ${token}` }),
  };
  const request = body && { method: 'POST', body: JSON.stringify(body) };
  const answer = await fetch(services.context.settings.apiOrigin + path, { headers, ...request });
  return answer.json();
}

beforeAll(async () => {
  const port = String(await threeFreePorts());
  services = await startServices(
    readSettings({ ...process.env, VORNA_PORT: port, VORNA_DATA: folder }),
  );
  const { apiOrigin: api, webOrigin: web } = services.context.settings;
  const appConfig = {
    ...config.extra?.appConfig,
    ...{ API_BASE_URL: api, CHAT_API_BASE_URL: api },
    ...{ WEB_LOGIN_BASE_URL: web, DEVELOPER_PAGES: 'true' },
  };
  manifest = { ...config, extra: { appConfig } };
  scripts = await readScripts(join(BUILT, readdirSync(BUILT)[0] ?? ''));
  const signIn = async (name: string) => {
    const account = services.context.accounts.byEmail(`${name}@vorna.local`);
    const imUserId = account?.imUserId ?? '';
    return { imUserId, session: await ask(PEOPLE, { imUserId }) };
  };
  people = { maya: await signIn('maya'), leo: await signIn('leo') };
});
afterAll(async () => {
  await services.stop();
  rmSync(folder, { recursive: true, force: true });
});

test('a call rings in the notifications, where it is declined also after the app was closed', async () => {
  const { maya, leo } = people;
  const { access_token: token } = leo.session;
  const call = async () => {
    const asked = { calleeImUserId: maya.imUserId, mediaType: 'audio' };
    return (await ask('/api/call/start', asked, token)).data.callId;
  };
  const statusOf = async (id: string) =>
    (await ask(`/api/call/${id}`, undefined, token)).data.status;

  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  const first = await call();
  await phone.sees('Accept');
  await phone.chooseOnCall('decline');
  await expect.poll(() => statusOf(first), { timeout: 5000 }).toBe('rejected');

  const second = await call();
  await phone.sees('Accept');
  phone.switchOff();
  await phone.chooseOnCall('decline');
  const again = new Phone(scripts, manifest, disk);
  await expect.poll(() => statusOf(second), { timeout: 10_000 }).toBe('rejected');
  again.switchOff();
  expect([...phone.errors, ...again.errors]).toEqual([]);
});

/** Maya's phone. */
async function switchOn(disk: Map<string, string>): Promise<Phone> {
  const phone = new Phone(scripts, manifest, disk);
  const { webOrigin } = services.context.settings;
  await phone.hearPage(webOrigin, { type: 'LOGIN_SUCCESS', payload: people.maya.session });
  await phone.sees('Leo Tanaka');
  return phone;
}

test('every page of the Android app opens', async () => {
  const phone = await switchOn(new Map());
  const wrong: string[] = [];
  for (const page of phone.pages()) {
    const before = phone.errors.length;
    await phone.open(page);
    const found = [...phone.errors.slice(before), ...phone.misplaced()];
    wrong.push(...found.map((fault) => `${page}: ${fault}`));
  }
  phone.switchOff();
  expect(wrong).toEqual([]);
});

test('a message notifies in the background; tapped after the app was closed, it opens its chat', async () => {
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  phone.goAway();
  services.context.im.sendText(people.leo.imUserId, people.maya.imUserId, 'Are you there?');
  await phone.tapMessage();
  phone.switchOff();
  const again = new Phone(scripts, manifest, disk);
  await again.sees('Send a message');
  await again.sees('Are you there?');
  again.switchOff();
  expect([...phone.errors, ...again.errors]).toEqual([]);
});

test('the Android app signs in, talks, shows money and comes back after it was closed', async () => {
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  await phone.press('Leo Tanaka');
  await phone.type('Send a message', 'Sent by a phone');
  await phone.press('Send');
  await phone.sees('Not read yet');
  await phone.press('More');
  await phone.press('Album');
  await phone.sees('[Image]');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  await phone.press('Vorna AI');
  await phone.sees('Hi, I’m Vorna AI');
  await phone.type('Ask how Vorna works', 'what is gas?');
  await phone.press('Send');
  await phone.sees('Regenerate');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  await phone.press('Me');
  await phone.press('My Wallet');
  await phone.sees('Total assets (USD)');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  await phone.press('Settings');
  await phone.press('General');
  await phone.sees('Language');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  // Every shared piece in all its states.
  await phone.press('Gallery');
  await phone.sees('Rows');
  expect(phone.misplaced()).toEqual([]);
  phone.switchOff();
  expect(phone.errors).toEqual([]);

  const again = new Phone(scripts, manifest, disk);
  await again.press('Leo Tanaka');
  await again.sees('Sent by a phone');
  again.switchOff();
  expect(again.errors).toEqual([]);
});
