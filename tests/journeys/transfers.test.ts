import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { approve, button, openChat, sees, shot, signIn } from './steps';
import { journey } from './world';

/** From the open chat up to the wallet's own window. */
async function transfer(phone: Page, amount: string): Promise<Page> {
  await button(phone, 'More').click();
  await shot(phone, '0-tools');
  await button(phone, 'Transfer').click();
  await button(phone, /^VTC\s*Harbor/).click();
  await phone.getByRole('textbox', { name: 'Transfer amount' }).fill(amount);
  await sees(phone, /Estimated fee: 0\.\d{6} HBR/);
  const opened = phone.context().waitForEvent('page');
  await phone.getByRole('dialog').getByRole('button', { name: 'Transfer' }).click();
  return opened;
}

const hold = (world: { apiAddress: string }, isHeld: boolean) =>
  fetch(`${world.apiAddress}/control/chains`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ isHeld }),
  });

journey(
  'Maya pays Leo in their chat: one card at each side, as the chain has it',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([
      world.phone('maya'),
      world.phone('leo', { theme: 'dark' }),
    ]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, 'Leo Tanaka'), openChat(leo, 'Maya Lindqvist')]);
    await hold(world, true);
    const wallet = await transfer(maya, '12.5');
    await shot(maya, '1-dialog');
    await approve(wallet, 2);
    for (const phone of [maya, leo]) {
      await sees(phone, '12.5 VTC');
      await sees(phone, 'Transfer · Not confirmed yet');
    }
    await shot(maya, '2-maya-pending');
    await shot(leo, '2-leo-pending');
    await hold(world, false);
    for (const phone of [maya, leo]) {
      await sees(phone, 'Transfer · Confirmed on-chain');
      expect(await phone.getByText('12.5 VTC').filter({ visible: true }).count()).toBe(1);
    }
    await shot(maya, '3-maya');
    await shot(leo, '3-leo');
  },
);
