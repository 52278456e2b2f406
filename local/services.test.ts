/*
 * Checks the services as a whole: a second start, a first start cut short, the first day's red
 * packets, stopping, the signing secret, and which requests are turned away. startProgram runs
 * local/main.ts as a process of its own on the temporary folder, while startTestServices hands the
 * test a context to work with directly. Tests that use the latter end the services themselves.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createSigner } from './im/connections/userSig';
import { giveRedpackets, planRedpackets } from './seed/redpackets';
import { seedWorld } from './seed/seedWorld';
import { writeWalletPast } from './seed/wallets';
import { startTestServices, threeFreePorts } from './testServices';
import { openTestWallet } from './wallet/testWallet';

/**
 * New for each test, and removed afterwards with all that was written into it.
 */
let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorna-start-'));
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

/** The services as their user starts them. */
async function startProgram() {
  const port = await threeFreePorts();
  const env = { ...process.env, VORNA_PORT: String(port), VORNA_DATA: folder };
  // The ipc channel ties the program to this process; the first test closes it to see the program
  // end.
  const program = spawn(process.execPath, ['--import', 'tsx', 'local/main.ts'], {
    env,
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  });
  // Both outputs run into one text, so an expectation need not know which of them was used.
  let said = '';
  program.stdout?.on('data', (text) => (said += String(text)));
  program.stderr?.on('data', (text) => (said += String(text)));
  // `said` is a function because the text still grows. `ended` listens from the start, so an exit
  // that comes before anybody awaits it is not missed.
  return { program, port, said: () => said, ended: once(program, 'exit') };
}

it('a second start is told where the first one is, which ends with the process that began it', async () => {
  const first = await startProgram();
  // Without this wait, the second start could come before the first one is up.
  await expect.poll(first.said, { timeout: 240_000 }).toContain('Vorna is at');
  const second = await startProgram();
  await second.ended;
  expect(second.said()).toContain(`running already at http://localhost:${first.port}.`);
  // As when the starting process is killed.
  first.program.disconnect();
  // Code 0 and no signal: the program has left by itself after the channel closed.
  expect(await first.ended).toEqual([0, null]);
});

it('a first start that ends in its middle leaves no half world', async () => {
  const services = await startTestServices();
  const { context } = services;
  const writeLongTalk = () => {
    throw new Error('The disk is full');
  };
  // A shallow copy: both attempts share one store, but the context itself keeps the real
  // writeLongTalk for the second.
  const dying = { ...context, im: { ...context.im, writeLongTalk } };
  await expect(seedWorld(dying)).rejects.toThrow();
  await seedWorld(context);
  const maya = context.accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
  // The seeded talks give Maya four chats with one person and four in groups, so more than 5 takes
  // both kinds.
  expect(context.im.as(maya, 'getConversations', {}).conversationList.length).toBeGreaterThan(5);
  await services.end();
});

it('the first day’s red packets are paid for once, and by nobody who has lived here for longer', async () => {
  const { context, end } = await startTestServices();
  context.chains.onFirstStart(writeWalletPast(openTestWallet(context.settings.dataFolder)));
  await seedWorld(context);
  const given = async () => {
    await giveRedpackets(context);
    return context.store.get<{ count: number }>('SELECT count(*) AS count FROM redpackets')?.count;
  };
  // Versions before have planned none.
  context.store.run('DELETE FROM planned_gifts');
  // With no plan in the table, nothing is paid.
  expect(await given()).toBe(0);
  planRedpackets(context.store);
  // The two calls run one after the other. The second adds nothing, so the count stays at 2.
  expect([await given(), await given()]).toEqual([2, 2]);
  await end();
});

it('stops at once, also while a browser holds a line open that it has never used', async () => {
  const services = await startTestServices();
  // Nothing is ever sent on this line. The test has no expectation of its own: an end that waited
  // for the line would run into the time limit.
  const line = connect(services.settings.port + 1, 'localhost');
  await once(line, 'connect');
  await services.end();
});

it('an emptied signing secret is replaced, not used', () => {
  // Each round empties the file before it makes a signer, and signs for the same name. Only the
  // last part of the result is compared, and three different ones are expected, as each signer is
  // to have a secret of its own.
  const signatures = [1, 2, 3].map(() => {
    writeFileSync(join(folder, 'chat-secret'), '');
    return createSigner(folder, 1, { endings: () => 0 })
      .issue('anna')
      .userSig.split('.')
      .at(-1);
  });
  expect(new Set(signatures).size).toBe(3);
});

/** `fetch` lets nobody choose the host name. */
const post = (port: number, path: string, headers: Record<string, string>, body = '') =>
  new Promise<number | undefined>((resolve, reject) => {
    const call = request({ port, path, method: 'POST', headers }, (answer) => {
      // Nobody looks at the body, but left unread it would keep the connection busy.
      answer.resume();
      resolve(answer.statusCode);
    });
    call.on('error', reject);
    call.end(body);
  });

it('pages of other websites reach neither the control door nor anything else', async () => {
  const services = await startTestServices();
  const { context, settings } = services;
  // Gives the path below an account to end.
  context.accounts.create({ name: 'Leo', vornaId: 'leo_tanaka' });
  const port = settings.port + 1;
  const end = '/control/accounts/leo_tanaka/end';
  const json = { 'Content-Type': 'application/json' };
  const foreign = { Host: `evil.example:${port}` };
  const answers = [
    await post(port, end, {}),
    await post(port, end.replace('c', '%63'), {}),
    await post(port, end, { 'Content-Type': 'text/plain' }),
    await post(port, end, { ...json, ...foreign }, '{}'),
    await post(port, '/user-api/auth/email/login', { ...json, ...foreign }, '{}'),
    await post(port, end, json, '{}'),
    await post(port, '/control/answers', json, '{"path": "/api/im/usersig", "status": 500}'),
  ];
  // In the order of the calls: without a JSON type the answer is 415, also where %63 stands for
  // the first c of "control". A foreign Host gets 421, on the control path and at the login alike.
  // JSON under the machine's own name gets 200.
  expect(answers).toEqual([415, 415, 415, 421, 421, 200, 200]);
  await services.end();
});

it('more JSON than anybody needs is refused before it is read', async () => {
  const services = await startTestServices();
  const body = JSON.stringify({ email: 'x'.repeat(2 * 1024 * 1024) });
  const headers = { 'Content-Type': 'application/json' };
  const port = services.settings.port + 1;
  // The body is slightly over 2 MiB, and 413 is the answer to its size, not one of the login.
  expect(await post(port, '/user-api/auth/email/login', headers, body)).toBe(413);
  await services.end();
});
