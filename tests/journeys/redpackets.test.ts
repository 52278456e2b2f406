import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import {
  approve,
  button,
  goBack,
  isAtTheTabs,
  openChat,
  sees,
  signIn,
  signInByEmail,
} from './steps';
import { journey } from './world';

const GROUP = 'Saturday hikers 🥾';
const STREET = 'Harbour Street neighbours';

const shot = async (phone: Page, name: string) => {
  const folder = process.env.SHOTS;
  if (folder) await phone.screenshot({ path: `${folder}/${name}.png` });
};

async function fill(phone: Page, { amount, count, wish }: Record<string, string>) {
  await button(phone, 'More').click();
  await button(phone, /^Red packet$/).click();
  await sees(phone, 'MDW');
  const field = (name: string) => phone.getByRole('textbox', { name }).filter({ visible: true });
  await field('Total amount').fill(amount ?? '');
  if (count) await field('Quantity').fill(count);
  await field('Message').fill(wish ?? '');
}

async function askWallet(phone: Page): Promise<Page> {
  await button(phone, 'Send').click();
  const opened = phone.context().waitForEvent('page');
  await button(phone, /^Pay /).click();
  return opened;
}
const pay = async (phone: Page) => approve(await askWallet(phone), 2);

journey('a red packet for a group: opened by two, seen by all', async ({ world }) => {
  const [maya, leo] = await Promise.all([
    world.phone('maya'),
    world.phone('leo', { theme: 'dark' }),
  ]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await Promise.all([openChat(maya, GROUP), openChat(leo, GROUP)]);
  await fill(maya, { amount: '0.01', count: '2', wish: 'Cocoa at the top' });
  await shot(maya, '1-form');
  await button(maya, 'Send').click();
  await sees(maya, /^Pay 0\.010042 MDW/);
  await shot(maya, '2-payment');
  // A phone on its side shows the button, too.
  await maya.setViewportSize({ width: 740, height: 360 });
  await expect.poll(async () => (await button(maya, /^Pay /).boundingBox())?.y).toBeLessThan(300);
  await maya.setViewportSize({ width: 390, height: 844 });
  const opened = maya.context().waitForEvent('page');
  await button(maya, /^Pay /).click();
  await approve(await opened, 2);
  await sees(maya, 'Red packet sent');
  await sees(maya, 'Cocoa at the top');
  await shot(maya, '3-card');

  await button(maya, /Cocoa at the top/).click();
  await sees(maya, 'Maya Lindqvist sent a red packet');
  await shot(maya, '4-envelope');
  await button(maya, 'Open').click();
  await sees(maya, 'Credited to wallet');
  await sees(maya, '1/2 claimed');
  await shot(maya, '5-details');
  await goBack(maya);
  await sees(maya, 'You opened a red packet');
  await sees(maya, 'Claimed');
  await shot(maya, '6-claimed');
  await button(leo, /Cocoa at the top/).click();
  await shot(leo, '6-leo-envelope');
  await button(leo, 'Open').click();
  await sees(leo, '2/2 claimed');
  await sees(leo, 'Best luck');
  await shot(leo, '6-leo-details');

  await button(maya, 'More').click();
  await button(maya, /^Red packet$/).click();
  await button(maya, 'Red packet history').click();
  await maya.getByRole('tab', { name: 'Sent' }).click();
  await button(maya, /-0\.01 MDW/).click();
  await sees(maya, '2/2 claimed');
});

journey('paid once, whatever becomes of the page and of the report', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await Promise.all([openChat(maya, 'Leo Tanaka'), openChat(leo, 'Maya Lindqvist')]);
  await maya.context().route('**/fund', (route) => route.abort());
  await fill(maya, { amount: '0.02', wish: 'For the tickets' });
  await pay(maya);
  await sees(maya, /being submitted in the background/);
  await shot(maya, '7-recovering');
  expect(await leo.getByText('For the tickets').count()).toBe(0);
  await maya.context().unroute('**/fund');
  await maya.reload();
  await sees(leo, 'For the tickets');

  // The app is started anew while its wallet still asks.
  await openChat(maya, 'Leo Tanaka');
  await fill(maya, { amount: '0.03', wish: 'And the popcorn' });
  const wallet = await askWallet(maya);
  await wallet.getByRole('button', { name: 'Approve' }).waitFor();
  await maya.reload();
  await isAtTheTabs(maya);
  await approve(wallet, 2);
  await sees(leo, 'And the popcorn');

  // The app is just loading anew when its wallet returns: it goes on in its own window.
  await openChat(maya, 'Leo Tanaka');
  await fill(maya, { amount: '0.035', wish: 'And the tram' });
  const returning = await askWallet(maya);
  await approve(returning);
  const isBack = returning.waitForURL('**/return.html*').then(() => maya.waitForTimeout(600));
  await maya.route('**/*.js', (route) => isBack.then(() => route.continue()));
  await Promise.all([
    maya.reload(),
    returning.waitForEvent('close'),
    maya.waitForRequest('**/*.js').then(() => approve(returning)),
  ]);
  await maya.unroute('**/*.js');
  await isAtTheTabs(maya);
  await sees(leo, 'And the tram');

  // Left on the phone, and paid by the wallet all the same: it must not be sent again.
  await openChat(maya, 'Leo Tanaka');
  await fill(maya, { amount: '0.04', wish: 'And a drink' });
  const slow = await askWallet(maya);
  await approve(slow);
  await slow.getByText('Confirm a payment').waitFor();
  await button(maya, 'Cancel').click();
  await slow.getByRole('combobox').selectOption('Sends it itself');
  await approve(slow);
  await sees(maya, 'Red packet sent');
  await button(maya, /And a drink/).waitFor();

  await button(leo, /And the popcorn/).click();
  await button(leo, 'Open').click();
  await sees(leo, 'Credited to wallet');
  await sees(leo, /^0\.03/);
  await shot(leo, '8-leo');
  await goBack(leo);
  for (const wish of [/For the tickets/, /And the popcorn/]) {
    const cards = leo.getByRole('button', { name: wish }).filter({ visible: true });
    expect(await cards.count()).toBe(1);
  }

  // An open envelope closes with the session, so that the next user doesn't see it.
  await button(leo, /For the tickets/).click();
  await button(leo, 'Open').waitFor();
  await fetch(`${world.apiAddress}/control/accounts/leo_tanaka/end`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ kind: TYPES.KICKED_OUT_USERSIG_EXPIRED }),
  });
  await button(leo, 'OK').click();
  await signIn(leo, '李浩然');
  // What was open may still fade away.
  await expect.poll(() => leo.getByRole('dialog').count()).toBe(0);
});

journey('whoever has no wallet yet adds one in the envelope', async ({ world }) => {
  const [maya, grace] = await Promise.all([world.phone('maya'), world.phone('grace')]);
  await Promise.all([signIn(maya, 'Maya'), signInByEmail(grace, 'grace')]);
  await Promise.all([openChat(maya, STREET), openChat(grace, STREET)]);
  await fill(maya, { amount: '2', count: '1', wish: 'For the gardener' });
  await pay(maya);
  await button(grace, /For the gardener/).click();
  await button(grace, 'Open').click();
  await sees(grace, 'Add a wallet first: your share goes there');
  await button(grace, 'Add wallet').click();
  await button(grace, 'OKX Wallet').click();
  const opened = grace.context().waitForEvent('page');
  await button(grace, 'Connect OKX').click();
  await approve(await opened, 2);

  // The claim reaches the service, its answer gets lost: the share is hers all the same.
  await grace.route('**/claim', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await button(grace, 'Open').click();
  await sees(grace, 'Saved to your wallet');
  await sees(grace, 'Credited to wallet');
});
