import { request } from 'node:http';
import { expect, it, onTestFinished, vi } from 'vitest';
import { hashPassword } from '@/local/accounts/passwords';
import { KNOWN_PASSWORD } from '@/local/seed/people';
import { startTestServices } from '@/local/testServices';

type Headers = Record<string, string>;

/** Services with Maya, as they were filled on their first day. */
async function startWithMaya() {
  const { context, settings, end } = await startTestServices();
  onTestFinished(end);
  const email = 'maya@vorna.local';
  const maya = context.accounts.create({ name: 'Maya', email });
  context.gate.sessions.setPassword(maya, await hashPassword(KNOWN_PASSWORD));
  const doors: [method: string, host: number, path: string, body?: object][] = [
    ['POST', 1, '/control/clock', { aheadMs: 0 }],
    ['GET', 1, '/user-api/auth/local-people'],
    ['POST', 1, '/user-api/auth/local-people', { imUserId: maya.imUserId }],
    ['POST', 1, '/user-api/auth/email/login', { email, password: KNOWN_PASSWORD }],
    ['GET', 2, '/wallet'],
    ['GET', 2, '/pages/accounts'],
    ['POST', 2, '/pages/wallet', { method: 'personal_sign', params: ['Hello'], account: 'maya' }],
  ];
  /** How the doors answer, by which somebody could act as Maya. `fetch` lets nobody choose all headers. */
  return (given: Headers = {}) =>
    Promise.all(
      doors.map(
        ([method, host, path, body]) =>
          new Promise<number | undefined>((resolve, reject) => {
            const headers = { ...(body && { 'Content-Type': 'application/json' }), ...given };
            const call = request({ port: settings.port + host, path, method, headers }, (answer) =>
              resolve(answer.resume().statusCode),
            );
            call.on('error', reject).end(body && JSON.stringify(body));
          }),
      ),
    );
}

it('only somebody at this machine may act as the people who live here, not whoever a proxy asks for', async () => {
  const ask = await startWithMaya();
  const address = '203.0.113.5';
  const caddy = { 'X-Forwarded-Host': 'vorna.example', 'X-Forwarded-Proto': 'https' };
  const proxies: Record<string, Headers> = {
    nginx: { Connection: 'close' },
    'nginx, for lines of chats': { Connection: 'upgrade' },
    'nginx that names the caller': { 'X-Real-IP': address },
    Caddy: { ...caddy, 'X-Forwarded-For': address },
    Traefik: {
      ...caddy,
      'X-Forwarded-For': address,
      'X-Forwarded-Port': '443',
      'X-Real-Ip': address,
    },
    'a tunnel of Cloudflare': { 'Cf-Connecting-Ip': address, 'X-Forwarded-For': address },
    'one that keeps to the standard': { Forwarded: `for=${address}`, Via: '1.1 gate' },
    'one whose caller claims to be here': { 'X-Forwarded-For': `127.0.0.1, ${address}` },
  };
  for (const [name, headers] of Object.entries(proxies)) {
    expect(await ask(headers), name).toEqual([403, 403, 403, 400, 403, 403, 403]);
  }
  expect(await ask()).toEqual([200, 200, 200, 200, 200, 200, 200]);
});

it('with the control door closed, the password that everybody can read opens nobody', async () => {
  vi.stubEnv('VORNA_CONTROL', 'off');
  onTestFinished(() => void vi.unstubAllEnvs());
  const ask = await startWithMaya();
  expect(await ask()).toEqual([404, 404, 404, 400, 404, 404, 404]);
});
