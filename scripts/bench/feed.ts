import { createDiscover } from '@/local/discover/discover';
import { keepMomentPictures } from '@/local/seed/moments';
import { buildBrowserApp } from '@/scripts/lib/build.mjs';
import { World } from '@/tests/journeys/phones';
import { isAtTheTabs, sees, signIn } from '@/tests/journeys/steps';
import { untilShown } from './app';
import type { Measurement } from './im';
import { KEEPS_NAMES, median, openSession, Scrolls } from './list';

const POSTS = 1_000;
const RUNS = 7;
const SCROLLS = 5;
const NEWEST = 'The newest of them all';

/** The square of "Moments", full of posts with pictures. */
export async function measureFeed(): Promise<Measurement[]> {
  await buildBrowserApp();
  const world = await World.start();
  try {
    const { context } = world.services;
    const { posts } = createDiscover(context);
    const pictures = [...(await keepMomentPictures(context)).values()];
    const authors = ['Ann', 'Ben', 'Cem', 'Dana'].map((name) => context.accounts.create({ name }));
    context.store.transaction(() => {
      for (let at = 1; at <= POSTS; at += 1) {
        const [author] = authors.splice(0, 1);
        if (!author) continue;
        authors.push(author);
        const count = [1, 0, 3, 2, 0, 9][at % 6] ?? 0;
        const media = Array.from({ length: count }, (_, n) => pictures[(at + n) % pictures.length]);
        posts.create(author, {
          body: at === POSTS ? NEWEST : `Seen today, ${at}. ${'It was #good. '.repeat(at % 9)}`,
          media: media.flatMap((picture) => picture ?? []),
        });
      }
    });

    const phone = await world.phone('maya');
    await signIn(phone, 'Maya');
    const tab = phone.getByRole('tab', { name: 'Moments' });
    await tab.click();
    await sees(phone, NEWEST);
    await phone.waitForTimeout(1000);
    const session = await openSession(phone);
    const opened: number[] = [];
    for (let run = 0; run < RUNS; run += 1) {
      await phone.reload();
      await isAtTheTabs(phone);
      await phone.evaluate(KEEPS_NAMES);
      await phone.waitForTimeout(2000);
      opened.push(await untilShown(phone, NEWEST, () => tab.click()));
    }
    const scrolls = new Scrolls(phone, session, 240);
    for (let run = 0; run < SCROLLS; run += 1) await scrolls.run();
    return [
      { what: 'from a tap on the tab to the first post, after a start', ms: median(opened) },
      { what: 'script in 240 turns of the wheel over posts with pictures', ms: scrolls.script() },
      { what: 'frames dropped meanwhile (a count)', ms: scrolls.dropped() },
    ];
  } finally {
    await world.stop();
  }
}
