/*
 * Walks through the wallet screens in browser pages, each journey in a fresh world. In the first
 * three journeys the wallet asks in a page of its own, which `asksIn` catches and `approve` or a
 * button there answers. The last journey has its wallet behind a relay instead: `scan` reads the
 * code off the screen, `pair` passes it to a `SessionWallet`, and that wallet forwards what it is
 * asked to the `/wallet` page of the test services. The relay and its wallet must run before the
 * phone starts, because the relay's address is built into the page.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { decodeQR } from 'qr/decode.js';
import { expect } from 'vitest';
import { startRelay } from '@/tests/phone/relay';
import { SessionWallet } from '@/tests/phone/sessionWallet';
import {
  approve,
  button,
  goBack,
  loginPage,
  loseAnswer,
  rowOf,
  sees,
  shot,
  signIn,
  signOut,
  signUp,
} from './steps';
import { journey } from './world';

async function openWallet(phone: Page) {
  // Without `exact`, Playwright matches a name as a substring in any case, so a tab such as
  // Messages would match too.
  await phone.getByRole('tab', { name: 'Me', exact: true }).click();
  await rowOf(phone, 'My Wallet').click();
}

/** The window in which the wallet asks, once the page has handed over to it. */
async function asksIn(phone: Page, tap: () => Promise<void>): Promise<Page> {
  // The wait starts before the tap. Started afterwards, it could miss a page that opens during the
  // tap and then hang until the timeout.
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
  // The amount goes in key by key. The brackets make the dot literal, and the anchors keep the key
  // `1` from matching a longer label that contains a 1. The leading zero is left out here, while
  // History shows the amount with it.
  for (const key of '.100000000000001') await button(maya, new RegExp(`^[${key}]$`)).click();
  await sees(maya, /Estimated fee: 0\.\d{6} HBR/);
  await shot(maya, '1-transfer');

  const refusing = await asksIn(maya, () => button(maya, 'Transfer').click());
  await refusing.getByRole('button', { name: 'Reject' }).click();
  await shot(maya, '2-refused');
  // A wallet that is closed without an answer has paid nothing, so the payer can try again.
  const closed = await asksIn(maya, () => button(maya, 'Transfer').click());
  // Once this button is there, the wallet has its question on screen, so the page closes on an
  // open question and not while still loading.
  await closed.getByRole('button', { name: 'Approve' }).waitFor();
  // By default Playwright closes a page without its `beforeunload` handlers. With this option they
  // run, as when a person closes the window, but the call no longer waits until the page is gone.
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
  // The refused and the closed attempt must have left no row of their own. `count` doesn't wait,
  // so it relies on the row already seen above.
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
  // This has to be in place before the approval, since the app sends its request to this path
  // after the wallet has signed. The journey expects the binding to succeed all the same.
  await loseAnswer(phone, '/auth/wallet/bind', 'the line breaks');
  const wallet = await asksIn(phone, () => button(phone, 'Connect OKX').click());
  await approve(wallet, 2);
  await sees(phone, 'Wallet bound successfully');
  await sees(phone, 'HBR');
  await shot(phone, '7-added');
  await button(phone, 'Receive').click();
  // Forty hex digits after `0x` are a whole address, so a shortened one with dots in the middle
  // would fail here.
  await sees(phone, /^0x[0-9a-fA-F]{40}$/);
  // A reload drops what the page held in memory, so the wallet must show again without the state
  // that binding left behind.
  await phone.reload();
  await openWallet(phone);
  await sees(phone, 'HBR');
});

journey('who cancels after the wallet has signed reads that it is added', async ({ world }) => {
  const phone = await world.phone('ida');
  await signUp(phone, 'Ida Berg');
  await button(phone, 'Maybe later').click();
  await openWallet(phone);
  await button(phone, 'Add wallet').click();
  await rowOf(phone, 'OKX Wallet').click();
  // The wait is set up before the approval that causes the request, so the request can't slip past
  // it.
  const asked = phone.waitForRequest('**/auth/wallet/bind');
  // Until the route handler puts its `resolve` here, calling `goOn` releases nothing. The handler
  // then holds the request until `goOn` is called.
  let goOn = () => {};
  await phone.route('**/auth/wallet/bind', async (route) => {
    await new Promise<void>((resolve) => (goOn = resolve));
    await route.continue();
  });
  await approve(await asksIn(phone, () => button(phone, 'Connect OKX').click()), 2);
  await asked;
  // The tap falls between the wallet's signature and the service's answer: the request has left
  // the app but is still held by the route.
  await button(phone, 'Cancel').click();
  goOn();
  await sees(phone, 'Wallet bound successfully');
});

/** Reads the code on the phone's screen as the camera of another device does. */
async function scan(phone: Page): Promise<URL> {
  const picture = await phone.getByRole('img', { name: 'Code to connect a wallet' }).screenshot();
  // The browser decodes the picture, and the pixels come back as a plain array, which `evaluate`
  // can pass on. There are four numbers to a pixel, so a picture of 200 by 200 gives 160,000 of
  // them.
  const { data, ...size } = await phone.evaluate(
    async (base64) => {
      const photo = await createImageBitmap(await (await fetch(base64)).blob());
      const { width, height } = photo;
      const canvas = new OffscreenCanvas(width, height).getContext('2d');
      canvas?.drawImage(photo, 0, 0);
      return { width, height, data: [...(canvas?.getImageData(0, 0, width, height).data ?? [])] };
    },
    `data:image/png;base64,${picture.toString('base64')}`,
  );
  return new URL(decodeQR({ ...size, data: Uint8Array.from(data) }));
}

/** Gives the app a relay, as a build with a project there has one. */
const withRelay = (address: string) => (context: BrowserContext) =>
  context.addInitScript((relay) => {
    let config = {};
    // The init script runs before the page's own scripts, so the accessor is there when the page
    // assigns its config. Each assignment passes through the setter, which adds the project last
    // and so overrides one already given.
    Object.defineProperty(window, '__VORNA_APP_CONFIG__', {
      get: () => config,
      set: (given) => (config = { ...given, WALLET_RELAY_PROJECT: 'a'.repeat(32) }),
    });
    // The name after `extends` is resolved before the assignment, so it still means the browser's
    // own class. Only the scheme and the host are replaced, while path and query stay. Sockets to
    // hosts that don't begin with `relay.` keep their address.
    window.WebSocket = class extends WebSocket {
      constructor(url: string | URL, protocols?: string | string[]) {
        super(String(url).replace(/^wss:\/\/relay\.[^/?]+/, relay), protocols);
      }
    };
  }, address);

journey('a wallet on another device signs in and pays', async ({ world }) => {
  const pages = `${world.services.context.settings.webOrigin}/pages`;
  const offer = await (await fetch(`${pages}/accounts?wish=binance&isNew=1`)).json();
  const { own, accounts }: { own: string; accounts: { name: string; address: string }[] } = offer;
  const addressOf = (name: string) => accounts.find((one) => one.name === name)?.address ?? '';
  const relay = await startRelay();
  const wallet = await SessionWallet.start(
    relay.address,
    addressOf(own),
    async (method, params) => {
      // Its owner looks there once the app says so.
      if (method === 'eth_sendTransaction') {
        // `phone` is declared further down, which works because this runs only when the paired
        // wallet is asked to pay. The request is posted after the hint was seen, so the hint must
        // show while the payment is still open.
        await sees(phone, 'Approve the payment in your wallet, on the device that has it.');
        await shot(phone, '11-look-there');
      }
      const body = JSON.stringify({ method, params, account: own });
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(`${pages}/wallet`, { method: 'POST', headers, body });
      return (await answer.json()).result;
    },
  );

  const phone = await world.phone('ida', { before: withRelay(relay.address) });
  await loginPage(phone).getByRole('button', { name: 'Wallet' }).click();
  await shot(phone, '8-wallets');
  await rowOf(phone, 'Wallet on another device').click();
  const code = await scan(phone);
  await shot(phone, '9-code');
  await wallet.pair(code);
  await button(phone, 'Maybe later').click();

  // Transfer is pressed twice: first to go on from the address to the amount, then to pay.
  const pay = async (amount: string) => {
    await openWallet(phone);
    await button(phone, 'Send').click();
    await button(phone, /^VTC\s*Harbor/).click();
    await phone.getByLabel('Receiving address').fill(addressOf('leo'));
    await button(phone, 'Transfer').click();
    for (const key of amount) await button(phone, new RegExp(`^[${key}]$`)).click();
    await button(phone, 'Transfer').click();
  };
  await pay('1');
  // Before the sign-in, the app can't know the networks of this machine.
  await sees(phone, /^Your wallet isn’t connected to Harbor/);
  await button(phone, 'Transfer').click();
  await sees(phone, 'Choose a wallet');
  await shot(phone, '10-choice');
  await rowOf(phone, 'Wallet on another device').click();
  // The second pairing needs a new scan, because the app shows another code for it. The payment
  // that was waiting then goes through without being typed again.
  await wallet.pair(await scan(phone));
  await sees(phone, 'Transfer submitted');
  await phone.reload();
  // No code is scanned after the reload, so this payment proves that the page found its session
  // again.
  await pay('2');
  await sees(phone, 'Transfer submitted');
  await goBack(phone);
  // Sessions may have ended before, for instance when the wallet was paired anew, so the sign-out
  // is measured by the difference of one.
  const before = wallet.ended;
  await signOut(phone);
  await expect.poll(() => wallet.ended).toBe(before + 1);
  await wallet.end();
  relay.close();
});
