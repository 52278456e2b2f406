/*
 * Drives the app in real browser pages while chosen answers arrive late, and checks that a late
 * answer neither moves the user nor touches what is open by then. Two means of delay are used:
 * chatLine holds back what the phone sends over its web sockets, while slowNext asks the core API
 * to delay one coming call; some journeys route a single request themselves. The usual path is to
 * start something, slow it down, leave the place, do something else, and wait for the late result.
 * Order matters: the delay must be set before the action that it is meant for.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { expect } from 'vitest';
import type { World } from './phones';
import {
  button,
  goBack,
  idOf,
  isAtTheTabs,
  openChat,
  rowOf,
  sees,
  seesNot,
  signIn,
  signOut,
  signUp,
  write,
} from './steps';
import { journey } from './world';

const SLOW_MS = 3000;

const field = (phone: Page) =>
  phone.getByRole('textbox', { name: 'Send a message' }).filter({ visible: true });
const heading = (phone: Page, name: string) =>
  phone.getByRole('heading', { name }).filter({ visible: true });
/**
 * The name may end there or go on after a comma, so "Contacts" and "Contacts, 2 new" both match,
 * but "Contactsheet" does not.
 */
const tab = (phone: Page, name: string) =>
  phone.getByRole('tab', { name: new RegExp(`^${name}(,|$)`) }).click();

/** The next call to a path of the core API. */
const slowNext = ({ apiAddress }: World, path: string, answer: object = {}) =>
  fetch(`${apiAddress}/control/answers`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ path, delayMs: SLOW_MS, times: 1, ...answer }),
  });

/** Holds back what a phone asks of the chat service, in its order; the line itself lives. */
async function chatLine(context: BrowserContext) {
  // The caller keeps this very object and changes delayMs later; the handler reads it anew for
  // each message.
  const line = { delayMs: 0 };
  let last = 0;
  await context.routeWebSocket(/./, (phone) => {
    const service = phone.connectToServer();
    // With a handler here, Playwright no longer forwards the phone's messages by itself, so each
    // must be sent on by hand. What the service sends still reaches the phone undelayed.
    phone.onMessage((message) => {
      if (String(message).includes('"call":"beat"')) return service.send(message);
      // No message may overtake an earlier one, even after the delay has shrunk. One sent at 0
      // with 3000 is due at 3000; one sent at 1000 with delay 0 is then also due at 3000 and waits
      // 2000.
      last = Math.max(last, Date.now() + line.delayMs);
      setTimeout(() => service.send(message), last - Date.now());
    });
  });
  return line;
}

journey('late answers take nobody from what they do by then', async ({ world }) => {
  let line = { delayMs: 0 };
  const leo = await world.phone('leo', {
    before: async (context) => (line = await chatLine(context)),
  });
  await signIn(leo, 'Leo');
  await openChat(leo, 'Saturday hikers 🥾');
  await button(leo, 'Group details').click();
  await button(leo, 'Search members').click();
  await rowOf(leo, 'Tom Becker').click();
  // Slowed only now, so that signing in and finding Tom take their normal time.
  line.delayMs = SLOW_MS;
  await button(leo, 'Private Message').click();
  await leo.keyboard.press('Escape');
  await leo.getByRole('dialog').waitFor({ state: 'detached' });
  await goBack(leo);
  await button(leo, 'Leave group').click();
  await leo.getByRole('dialog').getByRole('button', { name: 'Leave group' }).click();
  await goBack(leo);
  await goBack(leo);
  await openChat(leo, 'Maya Lindqvist');
  await field(leo).fill('Not a word to Tom about');
  await sees(leo, 'Left the group');
  // Time for a late answer to open another chat, if it were going to; the heading and the draft
  // are checked only afterwards.
  await leo.waitForTimeout(500);
  await heading(leo, 'Maya Lindqvist').waitFor();
  await expect(field(leo).inputValue()).resolves.toBe('Not a word to Tom about');
});

journey(
  'whoever is new does what they like first, and is led on when they wait',
  async ({ world }) => {
    const code = world.services.context.accounts.byVornaId('maya_lind')?.imUserId.slice(0, 8);
    const bind = '/api/task-center/invite/bind';
    const [ida, nia] = await Promise.all(
      ['ida', 'nia'].map((name) => world.phone(name, { path: `/invite?code=${code}` })),
    );
    if (!ida || !nia) throw new Error('two phones are needed');
    // The delay holds for one call, so it is spent on Ida's sign-up and has to be ordered again
    // for Nia's.
    await slowNext(world, bind);
    await signUp(ida, 'Ida Berg');
    await button(ida, 'New chat').click();
    await ida.getByPlaceholder('Vorna ID or e-mail address').fill('leo_tan');
    await sees(ida, 'Invite code bound successfully');
    await ida.waitForTimeout(500);
    await expect(ida.getByPlaceholder('Vorna ID or e-mail address').inputValue()).resolves.toBe(
      'leo_tan',
    );
    // Ida was busy in the search when the answer came, so she must not have been taken to the task
    // center. Nia, below, touches nothing and must be.
    expect(await ida.getByText('Points balance').count()).toBe(0);

    await slowNext(world, bind);
    await signUp(nia, 'Nia Cole');
    await sees(nia, 'Points balance');
  },
);

journey('an answer closes no card but its own, and says whom it is about', async ({ world }) => {
  let line = { delayMs: 0 };
  const maya = await world.phone('maya', {
    before: async (context) => (line = await chatLine(context)),
  });
  await signIn(maya, 'Maya');
  const card = (name: string) => maya.getByRole('dialog', { name, exact: true });
  // Waiting for the card to be gone makes sure that the next step can't hit the card that is
  // closing.
  const leaveCard = async (name: string) => {
    await maya.keyboard.press('Escape');
    await card(name).waitFor({ state: 'detached' });
  };
  await openChat(maya, 'Saturday hikers 🥾');
  await button(maya, 'Group details').click();
  await button(maya, 'Search members').click();
  await rowOf(maya, 'Leo Tanaka').click();
  line.delayMs = SLOW_MS;
  await button(maya, 'Remove from group').click();
  await button(maya, 'Remove').click();
  await leaveCard('Leo Tanaka');
  await rowOf(maya, 'Tom Becker').click();
  // Leo's row goes once the removal is answered, which is the sign that the late answer has
  // arrived while Tom's card is open.
  await seesNot(maya, 'Leo Tanaka');
  await maya.waitForTimeout(500);
  await card('Tom Becker').waitFor();
  line.delayMs = 0;
  await leaveCard('Tom Becker');
  await goBack(maya);
  await goBack(maya);
  await goBack(maya);

  // Adding a friend goes through the core API, so the delay is ordered there and not on the chat
  // line.
  await slowNext(world, '/api/im/friend/add');
  await tab(maya, 'Contacts');
  await rowOf(maya, 'New Contacts').click();
  const search = maya.getByPlaceholder('Vorna ID or e-mail address');
  await search.fill('grace_park');
  await search.press('Enter');
  await rowOf(maya, 'Grace Park').click();
  await button(maya, 'Add Friend').click();
  await leaveCard('Grace Park');
  await search.fill('leo_tanaka');
  await search.press('Enter');
  await rowOf(maya, 'Leo Tanaka').click();
  await sees(maya, 'You’re friends now');
  // The notice has to name Grace, since the card open by now is Leo's.
  await sees(maya, 'Grace Park');
  await maya.waitForTimeout(500);
  await card('Leo Tanaka').waitFor();
});

journey('a chat deleted before the line is there keeps what has come since', async ({ world }) => {
  let line = { delayMs: 0 };
  const maya = await world.phone('maya', {
    before: async (context) => (line = await chatLine(context)),
  });
  await signIn(maya, 'Maya');
  // The phone keeps the list once it has settled.
  await maya.waitForTimeout(2000);
  // With the app's page gone, the next message comes while the phone is not listening. The routed
  // line belongs to the context and so also covers the page opened later.
  await maya.goto('about:blank');
  const [amara, own] = [idOf(world, 'amara'), idOf(world, 'maya')];
  world.services.context.im.sendText(amara, own, 'My flight leaves at six');
  line.delayMs = 2 * SLOW_MS;
  await maya.goto(world.address);
  await isAtTheTabs(maya);
  // Holding the mouse down for 700 ms makes this a long press, which brings up the choice to
  // delete.
  await rowOf(maya, 'Amara Okafor').click({ delay: 700 });
  await button(maya, 'Delete').click();
  await maya.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await sees(maya, 'My flight leaves at six');
  // The row's text must start with a lone 1: the word boundary refuses "12".
  expect(await rowOf(maya, 'Amara Okafor').innerText()).toMatch(/^1\b/);
});

journey('a call that is given up stops ringing before its start is answered', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  let answer = () => {};
  const isOver = new Promise<void>((resolve) => (answer = resolve));
  await maya.route('**/api/call/start', async (call) => {
    // The service starts the call at once, so Leo's phone rings, while Maya's app is kept without
    // the answer until isOver resolves.
    const response = await call.fetch();
    await isOver;
    await call.fulfill({ response });
  });
  await openChat(maya, 'Leo Tanaka');
  for (const name of ['More', 'Call', 'Voice call']) await button(maya, name).click();
  await sees(leo, 'Invites you to a voice call');
  // Listening begins before the click, or a quick request could be missed. Whichever event comes
  // first, its address must end in /cancel.
  const first = Promise.race([
    maya.waitForResponse(/\/cancel$/),
    // The app waits no longer for its answer.
    maya.waitForEvent('requestfailed'),
  ]);
  await button(maya, 'Cancel').click();
  expect((await first).url()).toMatch(/\/cancel$/);
  await seesNot(leo, 'Invites you to a voice call');
  answer();
});

journey('a log-out waits for the message that was written just before', async ({ world }) => {
  let line = { delayMs: 0 };
  const leo = await world.phone('leo', {
    before: async (context) => (line = await chatLine(context)),
  });
  const maya = await world.phone('maya');
  await Promise.all([signIn(leo, 'Leo'), signIn(maya, 'Maya')]);
  await openChat(leo, 'Maya Lindqvist');
  // The message is still held back for 1.5 seconds when the log-out begins.
  line.delayMs = 1500;
  await write(leo, 'Off to bed, see you there');
  await goBack(leo);
  await signOut(leo);
  await sees(maya, 'Off to bed, see you there');
});

journey('what failed is told to nobody who signs in meanwhile', async ({ world }) => {
  const phone = await world.phone('shared');
  await signIn(phone, 'Maya');
  await phone.route('**/like', async (call) => {
    await phone.waitForTimeout(SLOW_MS);
    await call.fulfill({ status: 500, json: {} });
  });
  await tab(phone, 'Moments');
  await button(phone, /^Like,/).click();
  // Set up before the log-out and awaited after Leo's sign-in, so the failure can't slip by
  // unnoticed in between.
  const answered = phone.waitForEvent('response', (call) => call.url().endsWith('/like'));
  await signOut(phone);
  await signIn(phone, 'Leo');
  await answered;
  // seesNot passes as soon as the text is absent, so without this pause it could succeed before
  // the notice had a chance to show.
  await phone.waitForTimeout(500);
  await seesNot(phone, 'Like failed');
});
