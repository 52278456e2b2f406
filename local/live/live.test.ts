import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { Account } from '@/local/accounts/accounts';
import { setClockAhead } from '@/local/control/clock';
import { startTestServices } from '@/local/testServices';

let services: Awaited<ReturnType<typeof startTestServices>>;
const tokens = new Map<string, string>();
const people = new Map<string, Account>();

async function ask(who: string, path: string, body?: object) {
  const response = await fetch(`${services.settings.apiOrigin}/api/live/${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: `Bearer ${tokens.get(who)}`, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
  });
  const answer = (await response.json()) as { data?: Record<string, unknown>; message: string };
  return { status: response.status, message: answer.message, ...answer.data };
}
const idOf = (who: string) => people.get(who)?.imUserId ?? '';

async function goLive(host: string, more: object = {}): Promise<string> {
  const prepared = await ask(host, 'sessions/prepare', { title: 'Harbour', ...more });
  const id = String((prepared as { sessionId?: string }).sessionId);
  await ask(host, `sessions/${id}/go-live`, {});
  return id;
}

beforeAll(async () => {
  services = await startTestServices();
  for (const name of ['maya', 'leo', 'tom']) {
    const account = services.context.accounts.create({ name, email: `${name}@vorna.local` });
    people.set(name, account);
    tokens.set(name, services.context.gate.signIn(account).access_token);
  }
});
afterAll(() => services.end());
beforeEach(() => () => setClockAhead(0));

it('only the host acts on a live, and whoever was removed gets no new way in', async () => {
  const id = await goLive('maya');
  expect(await ask('leo', `sessions/${id}/join-token`, {})).toMatchObject({ role: 'viewer' });
  const kick = { targetImUserId: idOf('leo') };
  expect(await ask('tom', `sessions/${id}/kick`, kick)).toMatchObject({ status: 403 });
  expect(await ask('tom', `sessions/${id}/end`, {})).toMatchObject({ status: 403 });
  expect(await ask('maya', `sessions/${id}/kick`, kick)).toMatchObject({ status: 200 });
  expect(await ask('leo', `sessions/${id}/join-token`, {})).toMatchObject({ status: 403 });
  expect(await ask('leo', `sessions/${id}/mute-status`)).toMatchObject({ kicked: true });
  expect(await ask('tom', `sessions/${id}/join-token`, {})).toMatchObject({ status: 200 });
});

it('a mute ends by itself', async () => {
  const id = await goLive('maya');
  await ask('maya', `sessions/${id}/mute`, { targetImUserId: idOf('leo'), durationSec: 600 });
  expect(await ask('leo', `sessions/${id}/mute-status`)).toMatchObject({ muted: true });
  setClockAhead(601_000);
  expect(await ask('leo', `sessions/${id}/mute-status`)).toMatchObject({ muted: false });
});

it('nobody comes on stage who is not in the room', async () => {
  const id = await goLive('maya');
  const { applyId } = (await ask('leo', `sessions/${id}/linkmic/apply`, {})) as {
    applyId?: string;
  };
  expect(await ask('maya', `sessions/${id}/linkmic/applies`)).toMatchObject({ items: [] });
  const answer = ask('maya', `linkmic/applies/${applyId}/decide`, { decision: 'approve' });
  expect(await answer).toMatchObject({ message: 'linkmic_publish_grant_failed' });
  expect(
    await ask('leo', `linkmic/applies/${applyId}/decide`, { decision: 'approve' }),
  ).toMatchObject({ status: 403 });
});

it('a live without a sign of its host ends, and one that showed nothing leaves no replay', async () => {
  const id = await goLive('maya', { recordEnabled: true });
  expect(await ask('leo', 'feed')).toMatchObject({ items: [{ sessionId: id }] });
  setClockAhead(46_000);
  await vi.waitFor(async () => expect(await ask('leo', 'feed')).toMatchObject({ items: [] }), 5000);
  await vi.waitFor(
    async () =>
      expect(await ask('maya', `sessions/${id}/replay`)).toMatchObject({ status: 'failed' }),
    5000,
  );
  expect(await ask('leo', `sessions/${id}/replay`)).toMatchObject({ status: 404 });
});
