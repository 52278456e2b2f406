/*
 * Walks through the task center as users would: a newcomer completes six tasks and opens a chest,
 * and a second journey spends, earns and redeems points before another account signs in on the
 * same phone. Several answers are lost on purpose after the service has done its work, and the
 * screen must still show success without counting anything twice. The steps build on each other,
 * since the totals expected later come from the earlier actions. Windows opened by the app are
 * awaited from before the click that opens them.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  approve,
  button,
  goBack,
  loseAnswer,
  pullDown,
  sees,
  seesNot,
  shot,
  signIn,
  signOut,
  signUp,
} from './steps';
import { journey } from './world';

const DAY_MS = 24 * 3_600_000;
const me = (phone: Page) => phone.getByRole('tab', { name: 'Me', exact: true }).click();
/**
 * Needs the tabs in reach; returns only when the balance is in sight, so callers can look at the
 * figures straight away.
 */
const openTasks = async (phone: Page) => {
  await me(phone);
  await button(phone, 'Task Center').click();
  await sees(phone, 'Points balance');
};

journey('somebody new comes by an invite link and opens their chest', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await me(maya);
  await button(maya, 'Invite Friends').click();
  await button(maya, /^Invite link/).click();
  await sees(maya, 'Link copied!');
  const link = await maya.evaluate(() => navigator.clipboard.readText());

  const nia = await world.phone('nia', { theme: 'dark' });
  await nia.goto(link);
  await signUp(nia, 'Nia');
  await sees(nia, 'Invite code bound successfully');
  await sees(nia, 'Points balance');
  // count() does not wait, so it is asked only after the task center has appeared.
  expect(await nia.getByText('Bind invite code').count()).toBe(0);

  await button(nia, /^Complete profile/).click();
  await shot(nia, 'nia-profile');
  const { accounts } = world.services.context;
  const account = accounts.byEmail('Nia@example.com');
  if (!account) throw new Error('Nia has not signed up');
  // The picture is set straight in the service's accounts instead of through the profile screen;
  // closing the dialog then has to bring the count to 1/6.
  accounts.update(account.id, { profileImage: `${world.address}/pictures/nobody.png` });
  await nia.keyboard.press('Escape');
  await sees(nia, '1/6 completed');

  await button(nia, /^Bind X account/).click();
  const opened = nia.context().waitForEvent('page');
  await button(nia, 'Connect X').click();
  const x = await opened;
  await x.getByLabel('Your X account').fill('@nia');
  await x.getByRole('button', { name: 'Allow' }).click();
  await sees(nia, 'X account bound');
  const followed = nia.context().waitForEvent('page');
  await button(nia, /^Follow official X/).click();
  const vorna = await followed;
  // The follow window closes itself after the click, so the wait for it must already be running.
  const goesBack = vorna.waitForEvent('close');
  await vorna.getByRole('button', { name: 'Follow' }).click();
  await goesBack;
  await button(nia, /I've done it/).click();
  await sees(nia, '3/6 completed');

  await button(nia, /^Join official community/).click();
  await sees(nia, /Group ID: vorna-community/);
  await shot(nia, 'nia-community');
  await button(nia, 'Join now').click();
  // Names match by substring unless exact is set, and "Join" would also find "Join now".
  await nia.getByRole('button', { name: 'Join', exact: true }).filter({ visible: true }).click();
  const field = nia.getByRole('textbox', { name: 'Send a message' });
  await field.fill('Hello, I am new here');
  await field.press('Enter');
  await goBack(nia);
  await me(nia);
  // Joining the community and writing there take the count from 3 to 5.
  await sees(nia, '5/6 completed');

  await button(nia, /^Bind wallet address/).click();
  await button(nia, /^(Add|Import) wallet/i).click();
  await button(nia, 'OKX Wallet').click();
  const wallet = nia.context().waitForEvent('page');
  await button(nia, 'Connect OKX').click();
  await approve(await wallet, 2);
  await goBack(nia);
  await sees(nia, '6/6 completed');
  // The claim reaches the service and only its answer is cut off, so the chest must still be shown
  // as claimed.
  await loseAnswer(nia, '/newbie/claim', 'the line breaks');
  await button(nia, /^New User Chest/).click();
  await sees(nia, 'Chest claimed');
  await sees(nia, 'Waiting for opening');
  await shot(nia, 'nia-claimed');

  // Moves the service's clock ahead by 24 × 3,600,000 = 86,400,000 ms, so the waiting chest can be
  // opened without a real day going by.
  await fetch(`${world.apiAddress}/control/clock`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ aheadMs: DAY_MS }),
  });
  // Leaving and entering again makes the task center show the chest as it stands after the jump.
  await goBack(nia);
  await button(nia, 'Task Center').click();
  await button(nia, /^New User Chest/).click();
  await shot(nia, 'nia-chest');
  await button(nia, 'Open chest now').click();
  await sees(nia, 'Congratulations!');
  await shot(nia, 'nia-rewards');
  await button(nia, 'Got it').click();
  await sees(nia, 'Chest is opened');

  await goBack(maya);
  await button(maya, 'Invite Friends').click();
  await sees(maya, 'Nia');
  // Minutes need two digits: "9:05 left" fits, "9:5 left" does not.
  await sees(maya, /^\d+:\d\d left$/);
  // Kept for comparison: when fetching a code fails after the pull, the old one must stay on the
  // button.
  const kaitoCode = await button(maya, 'Copy').textContent();
  await maya.route('**/kaito/connect-code', (route) => route.fulfill({ status: 500, json: {} }));
  await pullDown(maya);
  await sees(maya, 'Failed to create connect code');
  expect(await button(maya, 'Copy').textContent()).toBe(kaitoCode);
  // The two chances here and the one spin below explain the "1 draws left" at the end.
  await button(maya, /^2\s*Lottery chances/).click();
  await button(maya, 'Spin').click();
  await sees(maya, 'You won');
  await shot(maya, 'maya-won');
  await button(maya, 'OK').click();
  await sees(maya, '1 draws left');
});

journey('points are counted once, and belong to one account', async ({ world }) => {
  const phone = await world.phone('shared');
  await signIn(phone, 'Maya');
  await openTasks(phone);
  await button(phone, 'My Items').click();
  // nth counts from zero, so this is the second "Use" button.
  await phone.getByRole('button', { name: 'Use', exact: true }).nth(1).click();
  await button(phone, 'Confirm').waitFor();
  await loseAnswer(phone, '/checkin/multiplier', 'the line breaks');
  await button(phone, 'Confirm').click();
  await sees(phone, 'On (next check-in ×2)');
  await button(phone, 'Use').click();
  await sees(phone, /Use 1 makeup card for/);
  await shot(phone, 'makeup');
  await button(phone, 'Confirm').click();
  await sees(phone, 'Makeup successful');
  await sees(phone, '9 days');

  // Two quick clicks must make one check-in: from 9 days to 10, not 11.
  await button(phone, 'Check in +20').dblclick();
  await sees(phone, '10 days');
  await sees(phone, '248');

  // The answer gets lost.
  await button(phone, 'Redeem').click();
  await button(phone, 'Max').click();
  // Only the first answer is thrown away: fetch lets the service carry out the exchange, then
  // abort hides the result from the phone.
  let isLost = true;
  await phone.route('**/exchange', async (route) => {
    await route.fetch();
    if (!isLost) return route.continue();
    isLost = false;
    return route.abort();
  });
  await button(phone, 'Confirm redeem').click();
  await sees(phone, 'Redeemed');
  await sees(phone, '313 VORNA');
  await phone.unroute('**/exchange');

  await button(phone, /^Next settlement/).click();
  await button(phone, /^Payout wallet/).click();
  const accounts = await fetch(`${world.services.context.settings.webOrigin}/pages/accounts`);
  const { accounts: wallets } = (await accounts.json()) as { accounts: { solana: string }[] };
  const solana = wallets[0]?.solana ?? '';
  // The blanks around the address are deliberate input; the bound address is looked for without
  // them further down.
  await phone.getByRole('textbox', { name: 'Solana wallet address' }).fill(` ${solana} `);
  // It can be bound only once, so nobody may be told to try again when the answer gets lost.
  await loseAnswer(phone, '/auth/wallet/bind', 'the line breaks');
  const opened = phone.context().waitForEvent('page');
  await button(phone, 'Confirm binding').click();
  await approve(await opened, 2);
  await sees(phone, 'Wallet bound successfully');
  // Opened once more to see that the address was really stored, beyond the notice of success.
  await button(phone, /^Payout wallet/).click();
  await sees(phone, solana);
  await button(phone, 'Got it').click();

  // Three screens lie above the tabs, and signOut starts from the "Me" tab.
  for (let page = 0; page < 3; page += 1) await goBack(phone);
  await signOut(phone);
  await signIn(phone, 'Leo');
  await openTasks(phone);
  // Maya's 10 days must be gone from the same phone before Leo's own 6 are looked for.
  await seesNot(phone, '10 days');
  await sees(phone, '6 days');
});
