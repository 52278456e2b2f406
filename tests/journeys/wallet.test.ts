import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { approve, button, loseAnswer, rowOf, sees, shot, signIn, signUp } from './steps';
import { journey } from './world';

async function openWallet(phone: Page) {
  await phone.getByRole('tab', { name: 'Me', exact: true }).click();
  await rowOf(phone, 'My Wallet').click();
}

/** The window in which the wallet asks, once the page has handed over to it. */
async function asksIn(phone: Page, tap: () => Promise<void>): Promise<Page> {
  const opened = phone.context().waitForEvent('page');
  await tap();
  return opened;
}

journey('Maya pays Leo to the last digit: one row at each side', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await openWallet(maya);
  await button(maya, 'Send').click();
  await button(maya, /^VTC\s*Harbor/).click();
  await button(maya, /^Leo Tanaka/).click();
  for (const key of '.100000000000001') await button(maya, new RegExp(`^[${key}]$`)).click();
  await sees(maya, /Estimated fee: 0\.\d{6} HBR/);
  await shot(maya, '1-transfer');

  const refusing = await asksIn(maya, () => button(maya, 'Transfer').click());
  await refusing.getByRole('button', { name: 'Reject' }).click();
  await shot(maya, '2-refused');
  // A wallet that is closed without an answer has paid nothing, so the payer can try again.
  const closed = await asksIn(maya, () => button(maya, 'Transfer').click());
  await closed.getByRole('button', { name: 'Approve' }).waitFor();
  await closed.close({ runBeforeUnload: true });
  const wallet = await asksIn(maya, () => button(maya, 'Transfer').click());
  await approve(wallet, 2);
  await sees(maya, 'Transfer submitted');
  await shot(maya, '3-submitted');

  await button(maya, 'History').click();
  await sees(maya, '-0.100000000000001 VTC');
  await openWallet(leo);
  await button(leo, 'History').click();
  await sees(leo, '+0.100000000000001 VTC');
  await shot(leo, '4-received');
  expect(await maya.getByText('-0.100000000000001 VTC').count()).toBe(1);
});

journey('somebody new adds a wallet and is paid there', async ({ world }) => {
  const phone = await world.phone('ida');
  await signUp(phone, 'Ida Berg');
  await button(phone, 'Maybe later').click();
  await openWallet(phone);
  await sees(phone, 'Create your Vorna wallet');
  await shot(phone, '5-empty');
  await button(phone, 'Add wallet').click();
  await shot(phone, '6-choice');
  await rowOf(phone, 'OKX Wallet').click();
  await loseAnswer(phone, '/auth/wallet/bind', 'the line breaks');
  const wallet = await asksIn(phone, () => button(phone, 'Connect OKX').click());
  await approve(wallet, 2);
  await sees(phone, 'Wallet bound successfully');
  await sees(phone, 'HBR');
  await shot(phone, '7-added');
  await button(phone, 'Receive').click();
  await sees(phone, /^0x[0-9a-fA-F]{40}$/);
  await phone.reload();
  await openWallet(phone);
  await sees(phone, 'HBR');
});
