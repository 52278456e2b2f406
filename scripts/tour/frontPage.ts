import { writeFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { World, type PhoneOptions } from '@/tests/journeys/phones';
import { giveRedpackets } from '@/local/seed/redpackets';
import { stops } from './stops';
import { Tour } from './tour';

const SHOWN = [
  { stop: 'chats', theme: 'light', language: 'en' },
  { stop: 'chat', theme: 'light', language: 'en' },
  { stop: 'moments', theme: 'light', language: 'en' },
  { stop: 'wallet', theme: 'dark', language: 'zh' },
] as const satisfies ({ stop: string } & PhoneOptions)[];

/** The phones side by side, as a picture of the kind that a browser can write. */
const drawTogether = (page: Page, pictures: readonly string[]): Promise<string> =>
  page.evaluate(async (sources) => {
    const [width, height, gap, round] = [480, 1039, 28, 36];
    const canvas = document.createElement('canvas');
    canvas.width = sources.length * (width + gap) - gap;
    canvas.height = height;
    const context = canvas.getContext('2d');
    for (const [at, source] of sources.entries()) {
      const picture = new Image();
      picture.src = `data:image/png;base64,${source}`;
      await picture.decode();
      context?.save();
      context?.beginPath();
      context?.roundRect(at * (width + gap), 0, width, height, round);
      context?.clip();
      context?.drawImage(picture, at * (width + gap), 0, width, height);
      context?.restore();
    }
    return canvas.toDataURL('image/webp', 0.86).replace(/^.*,/, '');
  }, pictures);

/** Makes the picture on the first screen of the README, of the world as everybody finds it. */
export async function drawFrontPage(file: string): Promise<void> {
  const world = await World.start();
  try {
    await giveRedpackets(world.services.context);
    const pictures: string[] = [];
    for (const { stop, ...look } of SHOWN) {
      const phone = await world.phone(stop, look);
      const tour = new Tour(world, phone, look);
      await tour.enter();
      await stops[stop]?.(tour);
      await phone.waitForTimeout(3000);
      pictures.push((await phone.screenshot()).toString('base64'));
      if (stop === SHOWN.at(-1)?.stop) {
        writeFileSync(file, await drawTogether(phone, pictures), 'base64');
      }
      await phone.context().close();
    }
  } finally {
    await world.stop();
  }
}
