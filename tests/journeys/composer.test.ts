import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  button,
  goBack,
  isAtTheTabs,
  openChat,
  rowOf,
  sees,
  signIn,
  signInByEmail,
  write,
} from './steps';
import { journey } from './world';

const field = (phone: Page) =>
  phone.getByRole('textbox', { name: 'Send a message' }).filter({ visible: true });

/** The visible texts of a chat that match the pattern. */
const texts = (phone: Page, pattern: RegExp) =>
  phone.getByText(pattern).filter({ visible: true }).allInnerTexts();

/** By its whole name: other buttons may have it in theirs. */
const pick = (phone: Page, name: string) =>
  phone.getByRole('button', { name, exact: true }).filter({ visible: true }).click();

journey(
  'what is written for one chat waits there, and never stands in another',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, 'Leo Tanaka');
    await field(maya).fill('The surprise is for Tom');
    await goBack(maya);
    await expect
      .poll(() => rowOf(maya, 'Leo Tanaka').innerText())
      .toContain('The surprise is for Tom');
    await openChat(maya, 'Tom Becker');
    await expect(field(maya).inputValue()).resolves.toBe('');
    await goBack(maya);
    await maya.reload();
    await isAtTheTabs(maya);
    await openChat(maya, 'Leo Tanaka');
    await expect(field(maya).inputValue()).resolves.toBe('The surprise is for Tom');
  },
);

journey('people are told only when their name still stands in the text', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await openChat(maya, 'Saturday hikers 🥾');
  await field(maya).click();
  await maya.keyboard.type('Ready, @le');
  await pick(maya, 'Leo Tanaka');
  await maya.keyboard.type('and @to');
  await pick(maya, 'Tom Becker');
  await expect(field(maya).inputValue()).resolves.toBe('Ready, @Leo Tanaka and @Tom Becker ');
  // One backspace deletes a whole mention, and that person isn't notified.
  for (let at = 0; at < 'and @Tom Becker '.length; at += 1) await maya.keyboard.press('ArrowLeft');
  await maya.keyboard.press('Backspace');
  await expect(field(maya).inputValue()).resolves.toBe('Ready, and @Tom Becker ');
  await maya.keyboard.press('Enter');
  await expect.poll(() => rowOf(leo, 'Saturday hikers 🥾').innerText()).toContain('Ready, and');
  expect(await rowOf(leo, 'Saturday hikers 🥾').innerText()).not.toContain('@me');
  await field(maya).fill('');
  await maya.keyboard.type('@leo');
  await pick(maya, 'Leo Tanaka');
  await maya.keyboard.press('Enter');
  await expect.poll(() => rowOf(leo, 'Saturday hikers 🥾').innerText()).toContain('@me');
});

journey('all files go to the chat in which they were chosen, in their order', async ({ world }) => {
  const [maya, leo, tom] = (await Promise.all(
    ['maya', 'leo', 'tom'].map((name) => world.phone(name)),
  )) as [Page, Page, Page];
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo'), signInByEmail(tom, 'tom')]);
  await openChat(maya, 'Leo Tanaka');
  await button(maya, 'More').click();
  const chooser = maya.waitForEvent('filechooser');
  await pick(maya, 'File');
  const files = await chooser;
  // A notification leads elsewhere before the files are there.
  await goBack(maya);
  await openChat(maya, 'Tom Becker');
  const names = Array.from({ length: 12 }, (_, at) => `Page ${at + 1}.txt`);
  await files.setFiles(
    names.map((name, at) => ({
      name,
      mimeType: 'text/plain',
      // The first one takes the longest.
      buffer: Buffer.alloc(at === 0 ? 500_000 : 100, 'x'),
    })),
  );
  await write(maya, 'And this is for you');
  await openChat(leo, 'Maya Lindqvist');
  await sees(leo, 'Page 12.txt');
  expect(await texts(leo, /\.txt$/)).toEqual(names);
  await openChat(tom, 'Maya Lindqvist');
  await sees(tom, 'And this is for you');
  expect(await texts(tom, /\.txt$/)).toEqual([]);
});

journey(
  'a voice message goes out when the finger is lifted, and not when Back takes it back',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await openChat(leo, 'Maya Lindqvist');
    // Every microphone that was opened.
    await maya.evaluate(() => {
      const tracks: MediaStreamTrack[] = [];
      Object.assign(window, { tracks });
      const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
      navigator.mediaDevices.getUserMedia = async (wanted) => {
        const stream = await open(wanted);
        tracks.push(...stream.getTracks());
        return stream;
      };
    });
    const isHearing = () =>
      maya.evaluate(() =>
        (window as unknown as { tracks: MediaStreamTrack[] }).tracks.some(
          ({ readyState }) => readyState === 'live',
        ),
      );
    const hold = async () => {
      const place = await button(maya, 'Hold to talk').boundingBox();
      await maya.mouse.move((place?.x ?? 0) + 40, (place?.y ?? 0) + 20);
      await maya.mouse.down();
      await expect.poll(isHearing).toBe(true);
      await maya.waitForTimeout(1500);
    };

    await openChat(maya, 'Leo Tanaka');
    await button(maya, 'Voice message').click();
    await hold();
    await maya.mouse.up();
    const voices = leo.getByRole('button', { name: /\[Voice\]/ }).filter({ visible: true });
    await voices.waitFor();
    await expect.poll(isHearing).toBe(false);

    await hold();
    await maya.goBack();
    await expect.poll(isHearing).toBe(false);
    await maya.mouse.up();
    await button(maya, 'Hold to talk').waitFor();
    await maya.waitForTimeout(1000);
    expect(await voices.count()).toBe(1);
  },
);

journey('a picture that found no line is still there after a reload', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await openChat(leo, 'Maya Lindqvist');
  await openChat(maya, 'Leo Tanaka');
  const pictures = leo.getByRole('img', { name: '[Image]' }).filter({ visible: true });
  await pictures.first().waitFor();
  const before = await pictures.count();
  await maya.context().setOffline(true);
  await button(maya, 'More').click();
  const chooser = maya.waitForEvent('filechooser');
  await button(maya, 'Album').click();
  await (await chooser).setFiles('assets/brand/vorna-mark-color.png');
  await maya.waitForTimeout(2000);
  await maya.goto('about:blank');
  await maya.context().setOffline(false);
  await maya.goto(world.address);
  await openChat(maya, 'Leo Tanaka');
  await button(maya, 'Retry sending').click();
  await button(maya, 'Resend').click();
  await expect.poll(() => pictures.count()).toBe(before + 1);
});

journey(
  'a damaged picture, an empty file and an endless text are refused, in words',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, 'Leo Tanaka');
    await button(maya, 'More').click();
    const chooser = maya.waitForEvent('filechooser');
    await button(maya, 'Album').click();
    const whole = readFileSync('assets/brand/vorna-mark-color.png');
    await (
      await chooser
    ).setFiles({
      name: 'cut.png',
      mimeType: 'image/png',
      buffer: whole.subarray(0, whole.length / 2),
    });
    await sees(maya, 'This picture is damaged and can’t be sent: cut.png');
    const second = maya.waitForEvent('filechooser');
    if (!(await button(maya, /^File$/).isVisible())) await button(maya, 'More').click();
    await pick(maya, 'File');
    const empty = { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.alloc(0) };
    await (await second).setFiles(empty);
    await sees(maya, 'This file is empty and can’t be sent: notes.txt');
    await field(maya).fill('x'.repeat(20_001));
    await field(maya).press('Enter');
    await sees(maya, /1 characters too many/);
  },
);
