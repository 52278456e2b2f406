import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServices } from '@/local/testServices';

/** Stands for a speech service of the user's own: it says back what it was sent. */
const speechService = createServer((request, response) => {
  const parts: Buffer[] = [];
  request.on('data', (part: Buffer) => parts.push(part));
  request.on('end', () => {
    const words = /你好[^\r]*/.exec(Buffer.concat(parts).toString())?.[0] ?? '';
    response.end(JSON.stringify({ text: ` ${words} ` }));
  });
});
let services: Awaited<ReturnType<typeof startTestServices>>;

beforeAll(async () => {
  await new Promise<void>((listening) => speechService.listen(0, '127.0.0.1', listening));
  const { port } = speechService.address() as AddressInfo;
  process.env.VORNA_SPEECH_URL = `http://127.0.0.1:${port}/v1/`;
  services = await startTestServices();
});
afterAll(async () => {
  delete process.env.VORNA_SPEECH_URL;
  await services.end();
  speechService.close();
});

it('writes out recordings that lie here, for people who are signed in', async () => {
  const { accounts, im } = services.context;
  const { userId, userSig } = im.issueUserSig(accounts.create({ name: 'Wen' }).imUserId);
  const pass = `Bearer ${userId}:${userSig}`;
  const post = async (path: string, type: string, body: string, authorization = pass) => {
    const headers = { 'Content-Type': type, Authorization: authorization };
    const response = await fetch(services.settings.apiOrigin + path, {
      method: 'POST',
      headers,
      body,
    });
    return { status: response.status, body: (await response.json()) as { url: string } };
  };
  const ask = (url: string, authorization?: string) =>
    post('/im/voice-to-text', 'application/json', JSON.stringify({ url }), authorization);

  const { url } = (await post('/im/files', 'audio/mp4', '你好，文静')).body;
  expect((await ask(url)).body).toEqual({ text: '你好，文静', isEnglishOnly: false });
  const film = (await post('/im/files', 'audio/mp4', 'x'.repeat(4_000_000))).body;
  expect((await ask(film.url)).status).toBe(413);
  expect((await ask('http://127.0.0.1:1/secret')).status).toBe(404);
  expect((await ask(url, 'Bearer nobody:x')).status).toBe(401);
});

it('knows how long a recording is before it is decoded', async () => {
  const { secondsOf } = (await import(new URL('./recogniser/webm.mjs', import.meta.url).href)) as {
    secondsOf(frames: Uint8Array[]): number;
  };
  // A second of speech as browsers write it; then the longest silence in the fewest bytes.
  expect(secondsOf(Array.from({ length: 50 }, () => Uint8Array.of(0x78)))).toBe(1);
  expect(secondsOf(Array.from({ length: 10 }, () => Uint8Array.of(0x1b, 2)))).toBe(1.2);
});
