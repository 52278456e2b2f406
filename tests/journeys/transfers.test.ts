/*
 * Sends token payments between Maya and Leo and checks what each side sees: the chat card, its
 * state on the chain, the balance and the receiving address. Payments pass through transfer or
 * payIn, which hand back the wallet window; the journey then approves there, usually twice, for
 * the account and for the signature. Holding the chain or leaving an approval open lets a journey
 * look at the time in between. Both people act in the same world, so what one does has to turn up
 * at the other.
 */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { approve, button, goBack, openChat, rowOf, sees, shot, signIn } from './steps';
import { journey } from './world';

/**
 * Expects a chat to be open with nothing above it. The payment is not made yet on return: the
 * caller still has to approve it in the returned window.
 */
async function transfer(phone: Page, amount: string): Promise<Page> {
  await button(phone, 'More').click();
  await shot(phone, '0-tools');
  await button(phone, 'Transfer').click();
  await button(phone, /^VTC\s*Harbor/).click();
  return payIn(phone, amount);
}

/** Fills the dialog; gives the window in which the wallet asks. */
async function payIn(phone: Page, amount: string): Promise<Page> {
  await phone.getByRole('textbox', { name: 'Transfer amount' }).fill(amount);
  // The form is sent only once a fee with six decimals, such as 0.000123, is on show.
  await sees(phone, /Estimated fee: 0\.\d{6}/);
  // The wait starts before the click, since the wallet window could otherwise open unheard.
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
    // Without the hold the payment could be confirmed before "Not confirmed yet" was ever looked
    // at; it is lifted below to let the card change.
    await hold(world, true);
    const wallet = await transfer(maya, '12.5');
    await shot(maya, '1-dialog');
    await approve(wallet, 2);
    for (const phone of [maya, leo]) {
      await sees(phone, '12.5 VTC');
      await sees(phone, 'Not confirmed yet');
    }
    await shot(maya, '2-maya-pending');
    await shot(leo, '2-leo-pending');
    await hold(world, false);
    for (const phone of [maya, leo]) {
      await sees(phone, 'Transfer · Confirmed on-chain');
      // The confirmed state must replace the pending card; a second card for the same payment
      // would make this 2.
      expect(await phone.getByText('12.5 VTC').filter({ visible: true }).count()).toBe(1);
    }
    await shot(maya, '3-maya');
    await shot(leo, '3-leo');
  },
);

journey(
  'a friend paid from the wallet gets the card, also when the app was closed in between; a copy proves nothing',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await openChat(leo, 'Maya Lindqvist');
    await maya.getByRole('tab', { name: 'Me', exact: true }).click();
    await rowOf(maya, 'My Wallet').click();
    await button(maya, 'Send').click();
    await button(maya, /^TUSD\s*Meadow/).click();
    await button(maya, /^Leo Tanaka/).click();
    // The app ends while the payment is being reported.
    await maya.context().route('**/transactions/ingest', () => undefined);
    // The route above neither answers nor passes the report on, so it hangs until the reload. Only
    // after the route is removed can the reopened app report the payment, which Leo then sees.
    await approve(await payIn(maya, '7.25'), 2);
    await sees(maya, 'Transfer submitted');
    await maya.context().unroute('**/transactions/ingest');
    await maya.reload();
    await sees(leo, '7.25 TUSD');
    await sees(leo, 'Transfer · Confirmed on-chain');
    await maya.reload();
    await openChat(maya, 'Leo Tanaka');
    await sees(maya, 'Transfer · Confirmed on-chain');
    expect(await maya.getByText('7.25 TUSD').filter({ visible: true }).count()).toBe(1);

    const { store, im } = world.services.context;
    const card = store.get<{ sender: string; payload: string }>(
      "SELECT sender, payload FROM im_messages WHERE payload LIKE '%vorna_token_transfer%'",
    );
    // The payload is JSON whose data field is itself a JSON string, hence the second parse before
    // sending.
    const { data } = JSON.parse(card?.payload ?? '') as { data: string };
    const to = { user: world.services.context.accounts.byVornaId('leo_tanaka')?.imUserId ?? '' };
    // Clears the real card from Leo's history with Maya, then sends the same content again in her
    // name. What the new phone shows is therefore the copy, which must not pass as a payment.
    im.as(to.user, 'clearHistory', { conversationID: `C2C${card?.sender}` });
    im.sendCustom(to, JSON.parse(data) as Record<string, unknown>, { from: card?.sender });
    // This phone has never shown the first one.
    const another = await world.phone('another');
    await signIn(another, 'Leo');
    await openChat(another, 'Maya Lindqvist');
    await sees(another, 'Not backed by the chain');
    await shot(another, '4-copy');
  },
);

journey('an open form offers what a late payment has left', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await openChat(maya, 'Leo Tanaka');
  const slow = await transfer(maya, '12.5');
  // One approval only gives the account; the payment itself stays open in the wallet until the
  // second approval below.
  await approve(slow);
  await slow.getByText('Confirm a payment').waitFor();
  await slow.getByRole('combobox').selectOption('Sends it itself');
  await maya.keyboard.press('Escape');
  await maya.getByRole('dialog').waitFor({ state: 'detached' });
  // Opens a fresh form while the first payment is still undecided, so its balance is the one from
  // before that payment.
  await button(maya, /^VTC\s*Harbor/).click();
  const available = maya.getByRole('dialog').getByText(/^Available balance/);
  const before = await available.innerText();
  await shot(maya, '5-before');
  await approve(slow);
  // The balance changes some time after the approval, so it is read repeatedly, in the form that
  // has stayed open.
  await expect.poll(() => available.innerText()).not.toBe(before);
  await shot(maya, '5-left');
});

const ADDRESS = /0x[0-9a-fA-F]{40}/;
/**
 * Picks the first 0x followed by 40 hex digits out of the text around it, or undefined if there is
 * none.
 */
const addressIn = async (place: Locator) => ADDRESS.exec(await place.innerText())?.[0];

journey('friends pay the wallet that its owner has added or chosen last', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await openChat(maya, 'Leo Tanaka');
  await leo.getByRole('tab', { name: 'Me', exact: true }).click();
  await rowOf(leo, 'My Wallet').click();
  /** The address that Leo gives to others. */
  const own = async () => {
    await button(leo, 'Receive').click();
    const address = await addressIn(leo.getByText(ADDRESS).filter({ visible: true }));
    await goBack(leo);
    return address;
  };
  // Needs Maya in the chat and Leo on his wallet screen, and leaves both there. The address is
  // compared before the approval, while the dialog still shows it. Callers use a different amount
  // each time, 1.25 and 2.25, so that an earlier card or history entry can't be taken for the new
  // one.
  const isPaid = async (amount: string, address: string | undefined) => {
    const wallet = await transfer(maya, amount);
    expect(await addressIn(maya.getByRole('dialog'))).toBe(address);
    await approve(wallet, 2);
    await sees(maya, `${amount} VTC`);
    await sees(maya, 'Transfer · Confirmed on-chain');
    await button(leo, 'History').click();
    await sees(leo, `+${amount} VTC`);
    await goBack(leo);
  };

  const first = await own();
  await button(leo, /^Vorna Wallet/).click();
  await button(leo, 'Add wallet').click();
  await rowOf(leo, 'OKX Wallet').click();
  const opened = leo.context().waitForEvent('page');
  await button(leo, 'Connect OKX').click();
  await approve(await opened, 2);
  await sees(leo, 'Wallet bound successfully');
  const second = await own();
  expect(second).not.toBe(first);
  await isPaid('1.25', second);

  await button(leo, /^Vorna Wallet/).click();
  await shot(leo, '6-wallets');
  // With two wallets just one radio is unchecked, so this switches back to the first without
  // naming it.
  await leo.getByRole('radio', { checked: false }).click();
  // The choice may take a moment to show, so the address is read until it is the first one again.
  await expect.poll(own).toBe(first);
  // Whoever can't learn of it pays nobody, and can look again.
  await maya.route('**/auth/user/*', (route) => route.fulfill({ status: 503 }));
  await button(maya, 'More').click();
  await button(maya, 'Transfer').click();
  await button(maya, 'Retry').waitFor();
  await shot(maya, '6-unknown');
  await maya.unroute('**/auth/user/*');
  await button(maya, 'Retry').click();
  await button(maya, /^VTC\s*Harbor/).waitFor();
  // Back to the chat, because transfer begins with its "More" button.
  await goBack(maya);
  await isPaid('2.25', first);
});

journey('a phone on its side shows how much goes to whom', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await openChat(maya, 'Leo Tanaka');
  await button(maya, 'More').click();
  await button(maya, 'Transfer').click();
  await button(maya, /^VTC\s*Harbor/).click();
  await maya.setViewportSize({ width: 740, height: 360 });
  const form = maya.getByRole('dialog');
  const key = form.getByText('7', { exact: true });
  // The layout needs time after the turn, and a key not yet drawn has no box. The key's upper edge
  // must end up above 300 in a window 360 high.
  await expect.poll(async () => (await key.boundingBox())?.y).toBeLessThan(300);
  // Each can be scrolled to, and nothing covers it.
  await form.getByText('Leo Tanaka').click({ trial: true });
  await key.click();
  const amount = form.getByRole('textbox', { name: 'Transfer amount' });
  // A trial click makes all the checks for a click, such as being in view and uncovered, but does
  // not press. The field keeps the 7 from the key, and the button below sends nothing.
  await amount.click({ trial: true });
  expect(await amount.inputValue()).toBe('7');
  await form.getByRole('button', { name: 'Transfer' }).click({ trial: true });
});
