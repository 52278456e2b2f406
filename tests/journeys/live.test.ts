import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, call, openChat, sees, seesNot, signIn } from './steps';
import { journey } from './world';

const TITLE = 'Evening by the harbour';
const openLives = (phone: Page) => phone.getByRole('tab', { name: 'Live', exact: true }).click();
const say = async (phone: Page, text: string) => {
  const field = phone.getByRole('textbox', { name: 'Say something...' });
  await field.fill(text);
  await field.press('Enter');
  return field;
};
/** Reads a notice and puts it away. */
const hears = async (phone: Page, text: string) => {
  const notice = phone.getByRole('dialog').filter({ hasText: text });
  await notice.getByRole('button', { name: 'OK' }).click();
  await notice.waitFor({ state: 'detached' });
};
/** Whether the picture of a live moves. */
const isPlaying = (phone: Page) =>
  phone.waitForFunction(() =>
    [...document.querySelectorAll('video')].some(
      ({ videoWidth, currentTime }) => videoWidth > 0 && currentTime > 0,
    ),
  );

journey(
  'one goes live, others watch, talk and come on stage, and the film of it plays afterwards',
  async ({ world }) => {
    const [maya, leo, haoran] = await Promise.all([
      world.phone('maya'),
      world.phone('leo'),
      world.phone('haoran'),
    ]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo'), signIn(haoran, '李浩然')]);
    await openLives(maya);
    await button(maya, 'Go Live').click();
    await maya.getByRole('textbox', { name: 'Live title' }).fill(TITLE);
    await maya.getByRole('switch', { name: 'Record this stream' }).click();
    await button(maya, 'Start live').click();
    for (const phone of [leo, haoran]) {
      await openLives(phone);
      await phone.getByText(TITLE).click();
      await isPlaying(phone);
    }
    await sees(maya, '2 watching');

    await say(leo, 'Which pier is that?');
    await sees(maya, 'Leo Tanaka: Which pier is that?');
    await say(maya, 'The second');
    await sees(haoran, 'Maya Lindqvist (host): The second');
    await button(leo, 'Like').click();

    for (let turn = 0; turn < 2; turn += 1) {
      await button(leo, 'Co-host').click();
      await sees(leo, 'Request sent');
      await sees(maya, 'Leo Tanaka wants to co-host with you');
      await button(maya, 'Accept').click();
      await hears(maya, 'Co-host approved');
      await hears(leo, 'Co-host connected');
      await button(haoran, /^Leo Tanaka/).waitFor();
      await button(leo, 'Leave seat').click();
      await hears(leo, 'You left the co-host seat');
    }

    await button(maya, 'Manage').click();
    await button(maya, 'Mute: Leo Tanaka').click();
    await hears(maya, 'Muted for 10 minutes');
    const unsaid = await say(leo, 'And the boat?');
    await hears(leo, 'You have been muted');
    expect(await unsaid.inputValue()).toBe('And the boat?');
    // Muted viewers may still like.
    await button(leo, 'Like').click();

    await button(maya, 'Manage').click();
    await button(maya, 'Remove: 李浩然').click();
    await hears(maya, 'Removed');
    await hears(haoran, 'You have been removed from this live room');
    await haoran.getByText(TITLE).click();
    await hears(haoran, 'You have been removed from this live room');

    // Viewers wait for a host whose app was closed, and see them again.
    await maya.reload();
    await sees(leo, /Maya Lindqvist’s line is weak/);
    await openLives(maya);
    await button(maya, 'Go on').click();
    await sees(maya, /Recording \d\d:\d\d/);
    await seesNot(leo, /line is weak/);
    await isPlaying(maya);

    await button(maya, /^End$/).click();
    await hears(leo, 'The live stream has ended');
    await sees(maya, 'Replay is live');
    // Of the whole live, not only since the host came back.
    expect(await maya.locator('body').innerText()).toMatch(/2\s+Viewers[^]*2\s+Likes/);
    await button(maya, 'View replay').click();
    await isPlaying(maya);
    await button(maya, 'Full screen').click();
    await leo.getByRole('tab', { name: /^Messages/ }).click();
    await openChat(leo, 'Maya Lindqvist');
    await call(leo, 'Voice call');
    await button(maya, 'Decline').click();
    await sees(leo, 'They declined');

    // A forced logout ends the host's live before they answer its alert.
    await openLives(haoran);
    await button(haoran, 'Go Live').click();
    await button(haoran, 'Start live').click();
    await isPlaying(haoran);
    await fetch(`${world.apiAddress}/control/accounts/haoran@vorna.local/end`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ kind: 'multipleDevice' }),
    });
    await sees(haoran, /signed in on another device/);
    expect(await haoran.locator('video').count()).toBe(0);
  },
);
