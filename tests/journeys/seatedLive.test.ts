import type { Page } from 'playwright-core';
import { vi } from 'vitest';
import { button, goBack, sees, signIn } from './steps';
import { journey } from './world';

const TITLE = 'Evening by the harbour';
const CODE = 'third-pier';

vi.stubEnv('LIVEKIT_LIVE_ENABLED', '0');
vi.stubEnv('GIFT_FEATURE_ENABLED', '1');

const openLives = (phone: Page) => phone.getByRole('tab', { name: 'Live', exact: true }).click();
const say = async (phone: Page, text: string) => {
  const field = phone.getByRole('textbox', { name: 'Join Chat!' });
  await field.fill(text);
  await field.press('Enter');
};
const showCode = async (phone: Page, code: string) => {
  await phone.getByRole('textbox', { name: 'Enter room access code' }).fill(code);
  await button(phone, 'OK').click();
};
/** How many pictures of cameras move. */
const seesMoving = (phone: Page, count: number) =>
  phone.waitForFunction(
    (wanted) =>
      [...document.querySelectorAll('video')].filter(
        ({ videoWidth, currentTime }) => videoWidth > 0 && currentTime > 0,
      ).length === wanted,
    count,
  );
/** An animation, larger than the window. */
const seesPlaying = (phone: Page) =>
  phone.waitForFunction(() =>
    [...document.querySelectorAll('canvas')].some(({ width }) => width === 750),
  );

journey(
  'a host opens a room behind a code, somebody comes in, writes, gives a heart and sits down beside them',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await openLives(maya);
    await button(maya, 'Go Live').click();
    await maya.getByRole('textbox', { name: 'Live title' }).fill(TITLE);
    await button(maya, /^Live type/).click();
    await maya.getByRole('dialog').getByText('Private').click();
    await maya.getByRole('textbox', { name: 'Room access code' }).fill(CODE);
    await button(maya, 'Start Live').click();
    await button(maya, 'Guests').waitFor();

    await openLives(leo);
    // A live that is still being checked keeps nobody from their own.
    let answer = () => {};
    const isAnswered = new Promise<void>((resolve) => (answer = resolve));
    await leo.route('**/access', (route) => isAnswered.then(() => route.continue()));
    await leo.getByText(TITLE).click();
    await button(leo, 'Go Live').click();
    await leo.getByRole('textbox', { name: 'Live title' }).waitFor();
    answer();
    await goBack(leo);
    await leo.getByText(TITLE).click();
    await showCode(leo, 'second-pier');
    await sees(leo, 'Incorrect room access code');
    await showCode(leo, CODE);
    await seesMoving(leo, 1);
    await say(leo, 'Which pier is that?');
    await sees(maya, 'Which pier is that?');
    await button(leo, 'Gift').click();
    await button(leo, /^Big heart/).click();
    await button(leo, /^Send: /).click();
    await Promise.all([sees(maya, 'Sent Big heart x1 to Me'), seesPlaying(maya)]);

    await button(leo, 'Co-host').click();
    await button(leo, 'Apply for Video').click();
    await button(maya, 'Apply (1)').click();
    await button(maya, 'Accept').click();
    await maya.keyboard.press('Escape');
    await Promise.all([seesMoving(leo, 2), seesMoving(maya, 2)]);
    await button(leo, 'Close').click();
    await button(leo, 'Exit live room').click();
    await sees(leo, 'Are you sure you want to exit the live room?');
    await button(leo, 'Cancel').click();
    await button(leo, 'Close').click();
    await button(leo, 'Disconnect co-guest').click();
    await Promise.all([seesMoving(leo, 1), seesMoving(maya, 1)]);

    await button(maya, 'Close').click();
    await button(maya, 'Close Live').click();
    await sees(leo, 'Live has ended');
    await sees(maya, 'Live Ended');
    await button(maya, 'Back').click();
    await sees(maya, 'No live streams right now');
  },
);
