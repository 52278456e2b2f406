import type { Page } from 'playwright-core';
import { hashPassword } from '@/local/accounts/passwords';
import { everyKind } from '@/local/seed/everyKind';
import { longTalkMedia, mixedTalkMessage } from '@/local/seed/longTalk';
import { World } from '@/tests/journeys/phones';
import { openChat, signInByEmail } from '@/tests/journeys/steps';
import { buildBrowserApp } from './lib/build.mjs';

// Opens chats of all lengths, each for the first time after a start of the app, and counts those that don't begin at
// their newest message: node --import tsx scripts/openings.ts [how many=1000]
const LENGTHS = [
  [1, 2, 3, 4, 5, 6, 7, 8],
  [9, 10, 11, 12, 13, 14, 16, 18],
  [19, 20, 21, 22, 24, 27, 31, 35],
  [38, 39, 40, 41, 42, 45, 50, 59],
  [60, 61, 80, 100, 101, 150, 200, 201],
  [250, 300, 400, 500, 700, 1000, 2000, 5000],
];
const SETTLED_MS = 900;

interface Seen {
  /** Frames in which messages showed, but not the newest one at its place. */
  elsewhere: number;
  /** How far the newest message is from where it belongs, in px; NaN when it is out of sight. */
  off: number;
}

/** Runs in the page: looks at every frame from the tap on. */
function watchNewest() {
  let elsewhere = 0;
  let off = NaN;
  const look = () => {
    const field = [...document.querySelectorAll('textarea')].find((one) => one.checkVisibility());
    const rows = [...document.querySelectorAll('[dir="auto"]')].filter(
      (one) =>
        /^(line|newest) \d/.test(one.textContent ?? '') &&
        one.checkVisibility({ opacityProperty: true, visibilityProperty: true }),
    );
    const newest = rows.find((one) => one.textContent?.startsWith('newest'));
    if (!field || rows.length === 0) return;
    let list: Element | null = newest ?? null;
    while (list && !/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement;
    off = list ? Math.round(list.scrollHeight - list.clientHeight - list.scrollTop) : NaN;
    if (!(Math.abs(off) <= 2)) elsewhere += 1;
  };
  let isWatching = true;
  const watch = () => {
    // After the layout of the frame, which the user sees.
    setTimeout(look, 0);
    if (isWatching) requestAnimationFrame(watch);
  };
  requestAnimationFrame(watch);
  return () => {
    isWatching = false;
    return { elsewhere, off };
  };
}

async function openAndLook(phone: Page, name: string): Promise<Seen> {
  await phone.evaluate(
    `globalThis.__name = (named) => named; globalThis.seen = (${watchNewest})()`,
  );
  await openChat(phone, name);
  await phone.waitForTimeout(SETTLED_MS);
  return phone.evaluate<Seen>('seen()');
}

async function main(wanted: number) {
  await buildBrowserApp();
  const world = await World.start();
  const { accounts, gate, im, files } = world.services.context;
  const media = longTalkMedia((await everyKind(files)).map(({ draft }) => draft));
  const password = await hashPassword(process.env.VORNA_SEED_PASSWORD ?? 'vorna-demo');
  const wrong: string[] = [];
  let openings = 0;
  let flashes = 0;
  const visit = async (lengths: number[], person: number) => {
    const email = `opener${person}`;
    const me = accounts.create({ name: `Opener ${person}`, email: `${email}@vorna.local` });
    gate.sessions.setPassword(me, password);
    for (const count of lengths) {
      const friend = accounts.create({ name: `Talk of ${count}` });
      im.people.requestFriend(me.imUserId, friend.imUserId);
      im.people.requestFriend(friend.imUserId, me.imUserId);
      im.writeLongTalk({
        between: [me.imUserId, friend.imUserId],
        count,
        lineAt(index) {
          if (index === count - 1) return `newest ${count}`;
          const line = mixedTalkMessage(index, media);
          return typeof line === 'string' ? `line ${index}: ${line}` : line;
        },
      });
    }
    const phone = await world.phone(email);
    await signInByEmail(phone, email);
    while (openings < wanted) {
      for (const count of lengths) {
        openings += 1;
        const { off, elsewhere } = await openAndLook(phone, `Talk of ${count}`);
        if (!(Math.abs(off) <= 2)) wrong.push(`${count} messages: ${off} px`);
        if (elsewhere > 0) flashes += 1;
        await phone.getByRole('button', { name: 'Back' }).filter({ visible: true }).click();
      }
      console.info(`${openings} openings, ${wrong.length} wrong, ${flashes} with a flash`);
      await phone.reload();
      await phone.getByRole('button', { name: 'New chat' }).waitFor();
    }
  };
  try {
    await Promise.all(LENGTHS.map(visit));
    console.info(`${wrong.length} of ${openings} openings ended in the wrong place`, wrong);
  } finally {
    await world.stop();
  }
}

main(Number(process.argv[2] ?? 1000))
  .catch((error: unknown) => {
    console.error(error);
    process.exitCode = 1;
  })
  // The browser that the phones share would keep this process.
  .finally(() => process.exit());
