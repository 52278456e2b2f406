import type { BrowserContext, Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import {
  approve,
  button,
  goBack,
  idOf,
  loginPage,
  openChat,
  sees,
  seesNot,
  signIn,
  signOut,
} from './steps';
import type { World } from './phones';
import { journey } from './world';

const GROUP = 'Saturday hikers 🥾';

const cards = (phone: Page, wish: string) =>
  phone.getByRole('button', { name: new RegExp(wish) }).filter({ visible: true });

const textMessage = (text: string) => ({ type: TYPES.MSG_TEXT, payload: { text } });

const steer = ({ apiAddress }: World, path: string, body: object) =>
  fetch(`${apiAddress}/control/${path}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
/** Payments wait, as on a busy network. */
const hold = (world: World, isHeld: boolean) => steer(world, 'chains', { isHeld });

async function give(phone: Page, wish: string) {
  await button(phone, 'More').click();
  await button(phone, 'Red packet').click();
  await sees(phone, 'MDW');
  const field = (name: string) => phone.getByRole('textbox', { name }).filter({ visible: true });
  await field('Total amount').fill('0.01');
  await field('Quantity').fill('2');
  await field('Message').fill(wish);
  await button(phone, 'Send').click();
  const opened = phone.context().waitForEvent('page');
  await button(phone, /^Pay /).click();
  await approve(await opened, 2);
}

journey(
  'a red packet stands in its chat from the payment on, once, and changes in place',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, GROUP);
    await hold(world, true);
    await give(maya, 'Slow but sure');
    await button(maya, 'Got it').click();
    await sees(maya, 'Confirming on-chain');

    await maya.reload();
    await openChat(maya, GROUP);
    await sees(maya, 'Confirming on-chain');
    expect(await cards(maya, 'Slow but sure').count()).toBe(1);
    await hold(world, false);
    await cards(maya, 'Slow but sure, Tap to claim').waitFor();
    expect(await cards(maya, 'Slow but sure').count()).toBe(1);

    await hold(world, true);
    await cards(maya, 'Slow but sure').click();
    await button(maya, 'Open').click();
    await sees(maya, 'Arriving…');
    await goBack(maya);
    await cards(maya, 'Slow but sure, Arriving…').waitFor();
    await hold(world, false);
    await sees(maya, 'Red packet received');
    await cards(maya, 'Slow but sure, Claimed').waitFor();

    await hold(world, true);
    await give(maya, 'Too late');
    await button(maya, 'Got it').click();
    await cards(maya, 'Too late, Confirming on-chain').waitFor();
    await steer(world, 'clock', { aheadMs: 25 * 3_600_000 });
    await cards(maya, 'Too late, Red packet payment failed').waitFor();
    await sees(maya, /not confirmed in time/);
    expect(await cards(maya, 'Too late').count()).toBe(1);
    await cards(maya, 'Too late').click({ delay: 700 });
    await maya.getByRole('menuitem', { name: 'Delete' }).click();
    await expect.poll(() => cards(maya, 'Too late').count()).toBe(0);
  },
);

journey(
  'a card that is posted while the app is off stands once, in its place between the messages',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, GROUP);
    await hold(world, true);
    await give(maya, 'See you at the top');
    await button(maya, 'Got it').click();
    await sees(maya, 'Confirming on-chain');

    // The next user of this phone doesn't see the unfinished card.
    await goBack(maya);
    await signOut(maya);
    await signIn(maya, 'Leo');
    await openChat(maya, GROUP);
    await sees(maya, 'Who has the big first-aid kit?');
    expect(await cards(maya, 'See you at the top').count()).toBe(0);
    await goBack(maya);
    await signOut(maya);
    // Closed before the sign-out is done, the app would still be signed in.
    await loginPage(maya).getByRole('button', { name: 'Maya', exact: true }).waitFor();
    await maya.goto('about:blank');

    const { im } = world.services.context;
    const leo = idOf(world, 'leo');
    const group = im.groups.of(leo).find(({ name }) => name === GROUP)?.groupID ?? '';
    const say = (text: string) => im.write(leo, { group }, textMessage(text));
    const heard = () => im.as(leo, 'getMessages', { conversationID: `GROUP${group}` }).messageList;
    say('Before the card');
    await hold(world, false);
    await expect.poll(() => JSON.stringify(heard())).toContain('at the top');
    // More than are read at once.
    for (let at = 1; at <= 30; at += 1) say(`After it ${at}.`);

    await maya.goto(world.address);
    await signIn(maya, 'Maya');
    await openChat(maya, GROUP);
    await sees(maya, 'After it 30.');
    await maya.mouse.move(195, 400);
    const card = cards(maya, 'See you at the top');
    const text = (words: string) =>
      maya.getByText(words, { exact: true }).filter({ visible: true });
    // The list draws only what is near: what stands above the card comes a little later.
    await expect
      .poll(
        async () => {
          if ((await text('Before the card').count()) === 0) await maya.mouse.wheel(0, -200);
          return [await text('Before the card').count(), await card.count()];
        },
        { timeout: 30_000 },
      )
      .toEqual([1, 1]);
    const top = async (found: Locator) => (await found.boundingBox())?.y ?? 0;
    expect(await top(text('Before the card'))).toBeLessThan(await top(card));
    expect(await top(card)).toBeLessThan(await top(text('After it 1.')));
    expect(await card.getAttribute('aria-label')).toContain('Tap to claim');
  },
);

/** Lets the chat service name the cards of red packets itself, as others do, and post them late. */
function nameCardsAnew({ services }: World, lateMs: number) {
  const { im } = services.context;
  const send = im.sendCustom;
  im.sendCustom = (to, card, writing) => {
    if (card.elemType !== 'redpacket') return send(to, card, writing);
    setTimeout(() => send(to, card, { ...writing, ID: undefined }), lateMs);
  };
}

/** A phone's line to the chat service, which notes the pages that it reads. */
interface Line {
  read: string[];
  /** Whether the phone hears of the cards that are posted in its owner's name. */
  tellsOfOwn: boolean;
}
const withLine = (line: Line) => (context: BrowserContext) =>
  context.routeWebSocket(/\/im$/, (phone) => {
    const service = phone.connectToServer();
    phone.onMessage((frame) => {
      if (String(frame).includes('"getMessages"')) line.read.push(String(frame));
      service.send(frame);
    });
    service.onMessage((frame) => {
      const isCard = /^\{"event".*elemType\W+redpacket\W+,/.test(String(frame));
      if (line.tellsOfOwn || !isCard) phone.send(frame);
    });
  });

journey(
  'a card is found once where the service names it anew, posts it late and tells its giver nothing',
  async ({ world }) => {
    const line: Line = { read: [], tellsOfOwn: true };
    const maya = await world.phone('maya', { before: withLine(line) });
    const { im } = world.services.context;
    const leo = idOf(world, 'leo');
    const group = im.groups.of(leo).find(({ name }) => name === GROUP)?.groupID ?? '';
    const pagesRead = () => line.read.filter((frame) => frame.includes(group)).length;
    await signIn(maya, 'Maya');
    await openChat(maya, GROUP);
    await sees(maya, 'Who has the big first-aid kit?');
    // The chats at the top of the list are read ahead after the start.
    await maya.waitForTimeout(4000);
    let before = pagesRead();
    await give(maya, 'Well told');
    await cards(maya, 'Well told, Tap to claim').waitFor();
    await maya.waitForTimeout(4000);
    expect(pagesRead() - before).toBe(0);

    nameCardsAnew(world, 3000);
    line.tellsOfOwn = false;
    before = pagesRead();
    await give(maya, 'To the top');
    await cards(maya, 'To the top, Confirmed, syncing packet').waitFor();
    await cards(maya, 'To the top, Tap to claim').waitFor();
    expect(await cards(maya, 'To the top').count()).toBe(1);
    await maya.waitForTimeout(4000);
    expect(pagesRead() - before).toBeLessThanOrEqual(5);

    // Posted while its chat is closed, and followed by more than is read at once.
    await give(maya, 'And back');
    await cards(maya, 'And back, Confirmed, syncing packet').waitFor();
    await goBack(maya);
    await maya.waitForTimeout(4000);
    const say = (text: string) => im.write(leo, { group }, textMessage(text));
    for (let at = 1; at <= 30; at += 1) say(`After it ${at}.`);
    await openChat(maya, GROUP);
    await sees(maya, 'After it 30.');
    await seesNot(maya, 'Confirmed, syncing packet');
    await maya.mouse.move(195, 400);
    await expect
      .poll(async () => {
        const isThere = (await cards(maya, 'And back, Tap to claim').count()) === 1;
        if (!isThere) await maya.mouse.wheel(0, -300);
        return isThere;
      })
      .toBe(true);
    expect(await cards(maya, 'And back').count()).toBe(1);

    // The chain refuses a payment, and the service has no word for that but the tip.
    await hold(world, true);
    const report = maya.waitForRequest(/\/fund$/);
    await give(maya, 'In vain');
    await button(maya, 'Got it').click();
    await cards(maya, 'In vain, Confirming on-chain').waitFor();
    const redpacketId = (await report).url().split('/').at(-2);
    const failure = { tipType: 'fund_failed', failReason: 'on_chain_reverted' };
    const tip = { elemType: 'redpacket_tip', redpacketId, ...failure };
    im.sendCustom({ group }, tip, { from: idOf(world, 'maya') });
    await cards(maya, 'In vain, Red packet payment failed').waitFor();
    expect(await cards(maya, 'In vain').count()).toBe(1);
  },
);

journey('a chat full of red packets asks for all in view at once', async ({ world }) => {
  const { im } = world.services.context;
  const [maya, leo] = [idOf(world, 'maya'), idOf(world, 'leo')];
  for (let at = 1; at <= 40; at += 1) {
    const card = { elemType: 'redpacket', redpacketId: `gift-${at}`, coverText: `Gift ${at}.` };
    im.sendCustom({ user: maya }, card, { from: leo });
  }
  const phone = await world.phone('maya');
  const asked: string[] = [];
  phone.on('request', (request) => {
    if (request.url().includes('/api/redpacket/')) asked.push(request.url());
  });
  await signIn(phone, 'Maya');
  await openChat(phone, 'Leo Tanaka');
  await sees(phone, 'Gift 40.');
  await expect.poll(() => asked.length).toBeGreaterThan(0);
  await phone.waitForTimeout(500);
  expect(asked.length).toBeLessThanOrEqual(2);
});

journey(
  'the card of a red packet goes nowhere alone, and only who looks after the group takes it away',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, GROUP), openChat(leo, GROUP)]);
    await hold(world, true);
    await give(maya, 'Rude words');
    await button(maya, 'Got it').click();
    await hold(world, false);
    await cards(maya, 'Rude words, Tap to claim').click({ button: 'right' });
    const item = (phone: Page, name: string) => phone.getByRole('menuitem', { name });
    await item(maya, 'Quote').waitFor();
    expect(await item(maya, 'Recall').count()).toBe(0);
    await maya.keyboard.press('Escape');

    const text = 'Who has the big first-aid kit?';
    await maya.getByText(text).filter({ visible: true }).last().click({ button: 'right' });
    await item(maya, 'Select').click();
    await maya.getByRole('checkbox', { name: /Rude words/ }).click();
    const forward = maya.getByRole('button', { name: 'Forward selected messages' });
    expect(await forward.isEnabled()).toBe(true);
    await maya.getByRole('checkbox', { name: new RegExp(text.slice(0, 20)) }).click();
    expect(await forward.isEnabled()).toBe(false);

    // In a history it is as open as in its chat.
    await maya.getByRole('checkbox', { name: new RegExp(text.slice(0, 20)) }).click();
    await forward.click();
    await maya.getByText(GROUP).filter({ visible: true }).last().click();
    await button(maya, 'Send').click();
    // While the sheet closes and the list moves up, a tap may miss.
    await maya.getByRole('dialog').first().waitFor({ state: 'detached' });
    await sees(leo, 'Chat History');
    await maya.getByText('Chat History').filter({ visible: true }).last().click();
    await maya.getByRole('heading', { name: 'Chat History' }).waitFor();
    await button(maya, /Rude words, Tap to claim/).waitFor();
    await maya.goBack();

    await cards(leo, 'Rude words, ').click({ button: 'right' });
    await item(leo, 'Recall').click();
    await sees(maya, /removed by an admin/);
    expect(await cards(maya, 'Rude words, ').count()).toBe(0);
  },
);
