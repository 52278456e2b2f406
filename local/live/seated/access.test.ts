/*
 * Plays a host, a crowd of guessers and a friend over HTTP against the access code of one room.
 * The crowd's simultaneous guesses have to run into the limit, after which the friend must still
 * get in with the right code.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServices } from '@/local/testServices';

let services: Awaited<ReturnType<typeof startTestServices>>;
beforeAll(async () => void (services = await startTestServices()));
afterAll(() => services.end());

it('lets no crowd search for the code of a room, and whoever knows it in all the same', async () => {
  const { accounts, gate } = services.context;
  const come = (name: string) => {
    const account = accounts.create({ name, email: `${name}@vorna.local` });
    return { id: account.imUserId, token: gate.signIn(account).access_token };
  };
  const host = come('maya');
  const path = `${services.settings.apiOrigin}/api/live/rooms/live_${host.id}/access`;
  const say = async ({ token }: typeof host, accessCode: string, end = '/verify') => {
    const response = await fetch(path + end, {
      method: end ? 'POST' : 'PUT',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({ accessCode }),
    });
    const { data } = (await response.json()) as { data?: { verified?: boolean } };
    return data?.verified;
  };
  // While no code is stored, verify answers true to everybody, so the host has to set one first.
  await say(host, 'lantern', '');
  const crowd = Array.from({ length: 8 }, (_, at) => come(`puppet${at}`));
  const answers = await Promise.all(
    crowd.flatMap((one) => Array.from({ length: 10 }, (_, at) => say(one, `guess ${at}`))),
  );
  // A refused try brings no verdict and counts as undefined. 20 tries pass before the room counts
  // as searched, then at most 2 for each of 8 people: 20 + 8 * 2 = 36.
  expect(answers.filter((answer) => answer !== undefined).length).toBeLessThanOrEqual(36);
  const friend = come('leo');
  // The friend has two tries during the search, so one misspelt code leaves just enough.
  expect([await say(friend, 'latern'), await say(friend, 'lantern')]).toEqual([false, true]);
});
