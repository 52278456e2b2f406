import { buildBrowserApp } from '@/scripts/lib/build.mjs';
import { signIn } from '@/tests/journeys/steps';
import { World } from '@/tests/journeys/phones';
import { droppedFrames, redrawnRows, untilShown } from './app';
import type { Measurement } from './im';

const FRIENDS = 5_000;
const RUNS = 5;
const FIRST = 'A. Aaron';

/** Measures the contacts of a user with thousands of friends. */
export async function measureContacts(): Promise<Measurement[]> {
  await buildBrowserApp();
  const world = await World.start();
  try {
    const { accounts, im, store } = world.services.context;
    const maya = accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
    const befriend = 'INSERT INTO im_friends (user, friend) VALUES (?, ?)';
    const first = store.transaction(() => {
      const people = Array.from({ length: FRIENDS }, (_, at) => {
        const letter = String.fromCharCode(65 + (at % 26));
        return accounts.create({ name: at === 0 ? FIRST : `${letter}. Friend ${at}` }).imUserId;
      });
      for (const friend of people) {
        store.run(befriend, maya, friend);
        store.run(befriend, friend, maya);
      }
      return people[0] ?? '';
    });

    const phone = await world.phone('maya');
    await signIn(phone, 'Maya');
    const opened: number[] = [];
    for (let run = 0; run < RUNS; run += 1) {
      // Only the first tap after a start draws the page anew.
      await phone.reload();
      await phone.getByText('Leo Tanaka').first().waitFor();
      await phone.waitForTimeout(1_500);
      await phone.evaluate('globalThis.__name = (named) => named');
      const tab = phone.getByRole('tab', { name: 'Contacts' });
      opened.push(await untilShown(phone, FIRST, () => tab.click()));
    }
    await phone.waitForTimeout(1_000);
    const rows = await redrawnRows(phone, () => im.people.remark(maya, first, 'A. Aaron B.'));
    const dropped = await droppedFrames(phone);
    const median = opened.toSorted((a, b) => a - b)[Math.floor(RUNS / 2)] ?? NaN;
    return [
      { what: `from the tap on Contacts to the first of ${FRIENDS} friends`, ms: median },
      { what: 'rows drawn again for a changed remark (a count)', ms: rows },
      { what: `frames dropped in 3 s of scrolling ${FRIENDS} friends (a count)`, ms: dropped },
    ];
  } finally {
    await world.stop();
  }
}
