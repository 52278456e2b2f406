/*
 * Measures how quickly the built app reacts in a browser and returns medians and counts.
 * measureApp fills a test world with many chats and one long talk, then drives a page through
 * them. The helpers that time a click, a key or a photo first put a promise named measured on
 * window, then act, then await it, so the clock runs inside the page and not in the driver. The
 * steps share one page and depend on their order.
 */
import type { Page } from 'playwright-core';
import { buildBrowserApp } from '@/scripts/lib/build.mjs';
import { World } from '@/tests/journeys/phones';
import type { Measurement } from './im';

const CONVERSATIONS = 1_000;
const HISTORY = 10_000;
const RUNS = 15;

/**
 * Sorts a copy. 15 values give the one at index 7, an even number gives the upper of the middle
 * two, and none gives NaN.
 */
const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN;

const PATIENCE = 30_000;

/** The time that the page has measured. If it never ends, the error names what was awaited. */
async function measured(phone: Page, awaited: string): Promise<number> {
  const ms = await phone.evaluate((patience) => {
    const { measured } = window as unknown as { measured: Promise<number> };
    // The timer resolves with nothing instead of failing, so undefined means that the patience ran
    // out, and the error can be thrown outside the page with the awaited text.
    return Promise.race([measured, new Promise<void>((end) => setTimeout(end, patience))]);
  }, PATIENCE);
  if (ms === undefined) throw new Error(`Waited ${PATIENCE / 1000} s for ${awaited}`);
  return ms;
}

/** From the user's click or key to the frame that shows the text. */
export async function untilShown(
  phone: Page,
  text: string,
  act: () => Promise<void>,
): Promise<number> {
  // The listeners must be in place before act runs, or the event would pass unseen. The text is
  // set between double quotes in an XPath, so it must not contain any.
  await phone.evaluate((wanted) => {
    const isShown = () => {
      const found = document.evaluate(
        `//*[text()[contains(., "${wanted}")]]`,
        document,
        null,
        XPathResult.ORDERED_NODE_SNAPSHOT_TYPE,
      );
      for (let at = 0; at < found.snapshotLength; at += 1) {
        const element = found.snapshotItem(at) as HTMLElement;
        // Ignores text fields, and the hidden copies that measure them.
        const isWritten = element.tagName === 'TEXTAREA' || element.closest('[aria-hidden]');
        if (!isWritten && element.checkVisibility()) return true;
      }
      return false;
    };
    Object.assign(window, {
      measured: new Promise<number>((resolve) => {
        const begin = (event: Event) => {
          // The event's time and performance.now share one origin, so the difference includes any
          // wait before this handler ran.
          const started = event.timeStamp;
          const look = () =>
            isShown() ? resolve(performance.now() - started) : requestAnimationFrame(look);
          requestAnimationFrame(look);
        };
        addEventListener('mouseup', begin, { once: true, capture: true });
        addEventListener('keydown', begin, { once: true, capture: true });
      }),
    });
  }, text);
  await act();
  return measured(phone, `"${text}"`);
}

/** From a key to the frame in which the field has made room for its letter. */
async function untilTyped(phone: Page): Promise<number> {
  await phone.evaluate(() => {
    const field = document.activeElement as HTMLTextAreaElement;
    // The copy that gives the field its size stands right before it. A letter counts as shown only
    // once the copy holds it too.
    const copy = field.previousElementSibling;
    Object.assign(window, {
      measured: new Promise<number>((resolve) => {
        const begin = ({ timeStamp }: Event) => {
          // Read at keydown, before the key changes the value: from 'x' with length 1, the end
          // comes when the value has 2 letters and the copy begins with them.
          const length = field.value.length;
          const look = () =>
            field.value.length > length && copy?.textContent?.startsWith(field.value)
              ? resolve(performance.now() - timeStamp)
              : requestAnimationFrame(look);
          requestAnimationFrame(look);
        };
        addEventListener('keydown', begin, { once: true, capture: true });
      }),
    });
  });
  await phone.keyboard.press('x');
  return measured(phone, 'a typed letter');
}

/** A photo as cameras make them: 4000 × 3000, with the noise that keeps them large. */
async function takePhoto(phone: Page): Promise<Buffer> {
  const base64 = await phone.evaluate(async () => {
    const canvas = new OffscreenCanvas(4000, 3000);
    const context = canvas.getContext('2d');
    const picture = new ImageData(4000, 3000);
    for (let at = 0; at < picture.data.length; at += 4) {
      picture.data.set([at >> 4, at >> 12, Math.random() * 60, 255], at);
    }
    context?.putImageData(picture, 0, 0);
    const bytes = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
    // A Blob can't be returned from the page, so the JPEG travels as base64, the part of the data
    // URL after its comma.
    return new Promise<string>((resolve) => {
      const reader = new FileReader();
      reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
      reader.readAsDataURL(bytes);
    });
  });
  return Buffer.from(base64, 'base64');
}

/** From the chosen photo to the frame that shows its bubble. */
async function untilPhotoShown(phone: Page, buffer: Buffer): Promise<number> {
  await phone.evaluate(() => {
    const photos = () => document.querySelectorAll('img[src^="blob:"]').length;
    // Photos of earlier runs may still be shown, so the end is a higher number than before, not
    // the first blob image.
    const before = photos();
    const click = HTMLInputElement.prototype.click;
    Object.assign(window, {
      measured: new Promise<number>((resolve) => {
        // Catches the input on which the app calls click and puts the original method back at
        // once, so a single call is caught. The clock starts at the input's change, which leaves
        // out the opening of the chooser.
        HTMLInputElement.prototype.click = function choose() {
          HTMLInputElement.prototype.click = click;
          this.addEventListener('change', () => {
            const started = performance.now();
            const look = () =>
              photos() > before
                ? resolve(performance.now() - started)
                : requestAnimationFrame(look);
            requestAnimationFrame(look);
          });
          click.call(this);
        };
      }),
    });
  });
  await phone.getByRole('button', { name: 'More', exact: true }).click();
  // Listens before the click, since the event could otherwise come with no one waiting for it.
  const chooser = phone.waitForEvent('filechooser');
  await phone.getByRole('button', { name: 'Album' }).click();
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
  return measured(phone, 'the bubble of a photo');
}

/** Frames that came late while the wheel turned for some seconds. */
export async function droppedFrames(phone: Page): Promise<number> {
  await phone.evaluate(() => {
    const frames: number[] = [];
    Object.assign(window, { frames });
    // The loop has no end and runs on in the page after the frames are read; measureApp calls this
    // last, so no other measurement shares the page with it.
    const look = (time: number) => {
      frames.push(time);
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
  // The wheel acts on what lies under the pointer, so that has to be over the list.
  await phone.mouse.move(195, 500);
  for (let turn = 0; turn < 200; turn += 1) {
    await phone.mouse.wheel(0, turn < 100 ? 240 : -240);
    await phone.waitForTimeout(16);
  }
  const frames = await phone.evaluate(() => (window as unknown as { frames: number[] }).frames);
  const gaps = frames.slice(1).map((time, at) => time - (frames[at] ?? time));
  // At 60 frames a second one takes about 16.7 ms: a gap of 50 ms rounds to 3 frames, of which 2
  // were dropped, and a gap of 17 ms gives 0.
  return gaps.reduce((sum, gap) => sum + Math.max(0, Math.round(gap / 16.7) - 1), 0);
}

/** The number of rows that render again when a message comes. */
export async function redrawnRows(phone: Page, write: () => void): Promise<number> {
  await phone.evaluate(() => {
    const rows = new Set<Element>();
    Object.assign(window, { rows });
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        // A change of text is reported on the text node, which has no closest method, so its
        // parent stands in.
        const element = target instanceof Element ? target : target.parentElement;
        const row = element?.closest('[role=button]');
        // Changes reported on the row element itself are left out, and the set counts a row once
        // however often it changes. A render that leaves the DOM as it was does not show here.
        if (row && element !== row) rows.add(row);
      }
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
  });
  write();
  await phone.waitForTimeout(600);
  return phone.evaluate(() => (window as unknown as { rows: Set<Element> }).rows.size);
}

/** Measures the app in a browser, on an account with a long history. */
export async function measureApp(): Promise<Measurement[]> {
  await buildBrowserApp();
  const world = await World.start();
  try {
    const { accounts, im, store } = world.services.context;
    const maya = accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
    const leo = accounts.byEmail('leo@vorna.local')?.imUserId ?? '';
    store.transaction(() => {
      for (let at = 0; at < CONVERSATIONS; at += 1) {
        const { imUserId } = accounts.create({ name: `Friend ${at + 1}` });
        im.sendText(imUserId, maya, 'Are you there?');
      }
    });
    const lineAt = (at: number) => `Line ${at + 1} of a long talk`;
    im.writeLongTalk({ between: [maya, leo], count: HISTORY, lineAt });

    const phone = await world.phone('maya');
    await phone.frameLocator('iframe').getByRole('button', { name: 'Maya', exact: true }).click();
    const newChat = phone.getByRole('button', { name: 'New chat' });
    await newChat.waitFor();
    const starts: number[] = [];
    for (let run = 0; run < 5; run += 1) {
      await phone.reload();
      await phone.getByText('Leo Tanaka').first().waitFor();
      // performance.now starts again with each load, so its value here is the time since the
      // reload began.
      starts.push(await phone.evaluate(() => performance.now()));
    }
    await phone.waitForTimeout(1_000);
    // The compiler marks functions by a helper that the page does not have.
    await phone.evaluate('globalThis.__name = (named) => named');

    const row = phone.getByText('Leo Tanaka').filter({ visible: true }).first();
    const back = phone.getByRole('button', { name: 'Back' }).filter({ visible: true });
    const opened: number[] = [];
    for (let run = 0; run < RUNS; run += 1) {
      // The newest one stands in the list of chats too.
      opened.push(await untilShown(phone, lineAt(HISTORY - 2), () => row.click()));
      await back.click();
      await newChat.waitFor();
      await phone.waitForTimeout(400);
    }
    await row.click();
    const field = phone.getByRole('textbox', { name: 'Send a message' });
    const sent: number[] = [];
    for (let run = 0; run < RUNS; run += 1) {
      // The mark at the end keeps the texts apart: 'Sent 1' would also be found in 'Sent 10!', but
      // 'Sent 1!' is not.
      await field.fill(`Sent ${run}!`);
      sent.push(await untilShown(phone, `Sent ${run}!`, () => field.press('Enter')));
    }
    // untilTyped presses its key in whatever has focus, and fill leaves the focus on the field.
    await field.fill('x');
    const typed: number[] = [];
    for (let run = 0; run < RUNS; run += 1) typed.push(await untilTyped(phone));
    await field.fill('');
    const photo = await takePhoto(phone);
    const photos: number[] = [];
    for (let run = 0; run < 5; run += 1) {
      photos.push(await untilPhotoShown(phone, photo));
      await phone.waitForTimeout(1_000);
    }
    // Redrawn rows and scrolling are measured on the list of chats, so the talk is closed first.
    // The pause lets late changes settle before rows are counted.
    await back.click();
    await newChat.waitFor();
    await phone.waitForTimeout(600);
    const rows = await redrawnRows(phone, () => im.sendText(leo, maya, 'One more thing'));
    const dropped = await droppedFrames(phone);
    return [
      { what: 'from the start of the page to the list, signed in', ms: median(starts) },
      { what: 'from a tap on a row to the newest messages', ms: median(opened) },
      { what: `from a key to its letter, ${HISTORY} messages above it`, ms: median(typed) },
      { what: 'from Enter to the bubble', ms: median(sent) },
      { what: 'from a chosen photo of 12 megapixels to its bubble', ms: median(photos) },
      { what: 'rows drawn again for a new message (a count)', ms: rows },
      { what: `frames dropped in 3 s of scrolling ${CONVERSATIONS} chats (a count)`, ms: dropped },
    ];
  } finally {
    await world.stop();
  }
}
