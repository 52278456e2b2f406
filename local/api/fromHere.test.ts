import { once } from 'node:events';
import { connect } from 'node:net';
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
  return (given: Headers = {}, version = '1.1') =>
    Promise.all(
      doors.map(async ([method, host, path, body]) => {
        const sent = body ? JSON.stringify(body) : '';
        const headers = {
          Host: 'localhost',
          'Content-Type': 'application/json',
          'Content-Length': sent.length,
          ...given,
        };
        const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}`);
        const line = connect(settings.port + host, 'localhost');
        line.write([`${method} ${path} HTTP/${version}`, ...lines, '', sent].join('\r\n'));
        const [answer] = await once(line, 'data');
        line.destroy();
        return Number(String(answer).split(' ')[1]);
      }),
    );
}

it('only somebody at this machine may act as the people who live here, not whoever a proxy asks for', async () => {
  const ask = await startWithMaya();
  const address = '203.0.113.5';
  const caddy = { 'X-Forwarded-Host': 'vorna.example', 'X-Forwarded-Proto': 'https' };
  const proxies: Record<string, Headers> = {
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
  const refused = [403, 403, 403, 400, 403, 403, 403];
  for (const [name, headers] of Object.entries(proxies)) {
    expect(await ask(headers), name).toEqual(refused);
  }
  expect(await ask({ Connection: 'close' }, '1.0'), 'nginx').toEqual(refused);
  const opened = [200, 200, 200, 200, 200, 200, 200];
  expect(await ask()).toEqual(opened);
  expect(await ask({ Connection: 'close' }), 'a script that ends its lines').toEqual(opened);
});

it('with the control door closed, the password that everybody can read opens nobody', async () => {
  vi.stubEnv('VORNA_CONTROL', 'off');
  onTestFinished(() => void vi.unstubAllEnvs());
  const ask = await startWithMaya();
  expect(await ask()).toEqual([404, 404, 404, 400, 404, 404, 404]);
});
