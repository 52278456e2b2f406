import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import config from '@/app.config';
import { startServices } from '@/local/services';
import { readSettings } from '@/local/settings';
import { threeFreePorts } from '@/local/testServices';
import { Phone, readScripts } from './phone';

const BUILT = `${process.env.VORNA_ANDROID_BUILD}/_expo/static/js/android`;

test('the Android app signs in, talks, shows money and comes back after it was closed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorna-android-'));
  const port = String(await threeFreePorts());
  const services = await startServices(
    readSettings({ ...process.env, VORNA_PORT: port, VORNA_DATA: folder }),
  );
  const { apiOrigin: api, webOrigin: web } = services.context.settings;
  const appConfig = {
    ...config.extra?.appConfig,
    ...{ API_BASE_URL: api, CHAT_API_BASE_URL: api },
    ...{ WEB_LOGIN_BASE_URL: web, DEVELOPER_PAGES: 'true' },
  };
  const manifest = { ...config, extra: { appConfig } };
  const scripts = await readScripts(join(BUILT, readdirSync(BUILT)[0] ?? ''));
  const disk = new Map<string, string>();

  const people = `${api}/user-api/auth/local-people`;
  const [{ imUserId }] = await (await fetch(people)).json();
  const headers = { 'Content-Type': 'application/json', 'X-Device-Fingerprint': 'page' };
  const body = JSON.stringify({ imUserId });
  const session = await (await fetch(people, { method: 'POST', headers, body })).json();

  const phone = new Phone(scripts, manifest, disk);
  await phone.hearPage(web, { type: 'LOGIN_SUCCESS', payload: session });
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
  await phone.type('Ask about markets or Web3', 'what is gas?');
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

  await services.stop();
  rmSync(folder, { recursive: true, force: true });
});
