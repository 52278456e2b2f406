import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { Page } from 'playwright-core';
import { buildBrowserApp } from '@/scripts/lib/build.mjs';
import { World, type PhoneOptions } from '@/tests/journeys/phones';
import { drawFrontPage } from './frontPage';
import { fillWorld } from './fillWorld';
import { lastStops, stops } from './stops';
import { Tour } from './tour';

const PICTURES = resolve('test-results', 'tour');

const LOOKS = [
  { width: 390, theme: 'light', language: 'en' },
  { width: 390, theme: 'dark', language: 'zh' },
  { width: 360, theme: 'light', language: 'zh' },
  { width: 360, theme: 'dark', language: 'en' },
] as const satisfies PhoneOptions[];

type Look = (typeof LOOKS)[number];
const last = Object.keys(lastStops);
const folderOf = ({ width, theme, language }: Look) => `${width}-${theme}-${language}`;

/** Waits until nothing loads any more, but not for ever: some pages show a spinner on purpose. */
const stopsTurning = (phone: Page) =>
  phone
    .locator('[role=progressbar]:not([aria-valuenow])')
    .filter({ visible: true })
    .first()
    .waitFor({ state: 'hidden', timeout: 2500 })
    .catch(() => undefined);

async function photograph(tour: Tour, name: string, path: string): Promise<void> {
  await tour.phone.context().setOffline(false);
  if (name in stops) await tour.begin();
  await (stops[name] ?? lastStops[name])?.(tour);
  await tour.phone.waitForTimeout(500);
  await stopsTurning(tour.phone);
  await tour.phone.screenshot({ path });
}

/** Photographs all stops in one look, and adds what it couldn't show to `missed`. */
async function travel(look: Look, names: readonly string[], missed: string[]): Promise<void> {
  const folder = join(PICTURES, folderOf(look));
  mkdirSync(folder, { recursive: true });
  // No picture of an earlier run may stand for one that fails.
  for (const name of names) rmSync(join(folder, `${name}.png`), { force: true });
  const world = await World.start();
  try {
    await fillWorld(world.services.context);
    const tour = new Tour(world, await world.phone('tour', look), look);
    await tour.enter().catch(() => tour.changePhone());
    for (const name of names) {
      const path = join(folder, `${name}.png`);
      try {
        await photograph(tour, name, path).catch(async () => {
          await tour.changePhone();
          // The last stops go on from where the one before has led.
          for (const earlier of last.slice(0, Math.max(0, last.indexOf(name)))) {
            await lastStops[earlier]?.(tour);
          }
          await photograph(tour, name, path);
        });
      } catch (error) {
        missed.push(`${folderOf(look)} ${name}: ${String(error).split('\n', 3).join(' ')}`);
        // What is there instead may say why.
        await tour.phone.screenshot({ path }).catch(() => undefined);
      }
    }
  } finally {
    await world.stop();
  }
}

/** All pictures on one page: a row for each stop, a column for each look. */
function writeAlbum(names: readonly string[]): void {
  const row = (name: string) =>
    `<h2>${name}</h2><div>${LOOKS.map((look) => `<img src="${folderOf(look)}/${encodeURIComponent(name)}.png">`).join('')}</div>`;
  const style =
    'body{background:#888;font:14px sans-serif}div{display:flex;gap:12px}img{width:24%;object-fit:contain}';
  writeFileSync(
    join(PICTURES, 'index.html'),
    `<!doctype html><meta charset="utf-8"><title>Vorna</title><style>${style}</style>${names.map(row).join('')}`,
  );
}

/**
 * `npm run tour`, `npm run tour chat group` for the stops with one of these words, or `npm run tour readme` for
 * the picture there.
 */
async function main(words: string[]) {
  process.env.VORNA_DEVELOPER_PAGES = 'on';
  if (words[0] === 'readme') {
    await buildBrowserApp();
    await drawFrontPage('assets/readme/vorna.webp');
    process.exit(0);
  }
  const isWanted = (name: string) =>
    words.length === 0 || words.some((word) => name.includes(word));
  // The last stops depend on each other.
  const names = [...Object.keys(stops).filter(isWanted), ...(last.some(isWanted) ? last : [])];
  await buildBrowserApp();
  const missed: string[] = [];
  const photographAll = (look: Look) =>
    travel(look, names, missed).catch((error: unknown) => {
      missed.push(`${folderOf(look)}, the rest: ${String(error)}`);
    });
  await Promise.all(LOOKS.slice(0, 2).map(photographAll));
  await Promise.all(LOOKS.slice(2).map(photographAll));
  writeAlbum(names);
  console.info(`${names.length} stops in ${LOOKS.length} looks: ${join(PICTURES, 'index.html')}`);
  if (missed.length > 0) console.error(`Not shown:\n${missed.join('\n')}`);
  process.exit(missed.length > 0 ? 1 : 0);
}

// Connections to rooms that have ended would keep the process running for minutes.
main(process.argv.slice(2)).catch((error: unknown) => {
  console.error(error);
  process.exit(1);
});
