import { expect } from 'vitest';
import {
  approve,
  button,
  goBack,
  isAtTheTabs,
  loginPage,
  openChat,
  sees,
  signIn,
  signInWithOkx,
  signOut,
  signUp,
  write,
} from './steps';
import { journey } from './world';

journey('somebody new signs up by e-mail and is simply there tomorrow', async ({ world }) => {
  const phone = await world.phone('new');
  await signUp(phone, 'Ida Berg');
  await sees(phone, 'No conversations yet');

  await phone.reload();
  await isAtTheTabs(phone);
  expect(await phone.locator('iframe').count()).toBe(0);
});

journey('a wide window holds a phone, and the app runs in it alone', async ({ world }) => {
  const window = await world.phone('desk', { width: 1280 });
  const phone = window.frameLocator('iframe');
  await phone.frameLocator('iframe').getByRole('button', { name: 'Maya', exact: true }).click();
  await phone.getByRole('button', { name: 'New chat' }).waitFor();
  expect(await window.locator('#root').count()).toBe(0);
});

journey('after Maya signs out, whoever comes next finds nothing of her', async ({ world }) => {
  const phone = await world.phone('shared');
  await signIn(phone, 'Maya');
  await openChat(phone, 'Leo Tanaka');
  await write(phone, 'See you at the boat');
  await goBack(phone);
  await phone.getByRole('tab', { name: 'Moments' }).click();
  await sees(phone, 'Maya Lindqvist');
  await signOut(phone);

  await signUp(phone, 'Ida Berg');
  await button(phone, 'Maybe later').click();
  await sees(phone, 'No conversations yet');
  await phone.getByRole('tab', { name: 'Me', exact: true }).click();
  await sees(phone, 'Ida Berg');
  expect(await phone.getByText(/Maya|Leo/).count()).toBe(0);
  const kept = await phone.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  expect(kept).not.toMatch(/maya|boat/i);
});

journey('a login page that can’t be reached says so and comes back', async ({ world }) => {
  const host = `${world.services.context.settings.webOrigin}/**`;
  const phone = await world.phone('maya', {
    before: (context) => context.route(host, (r) => r.abort()),
  });
  const retry = phone.getByRole('button', { name: 'Retry' });
  await retry.waitFor();
  await phone.context().unroute(host);
  await retry.click();
  await signIn(phone, 'Maya');
});

journey('a sign-in posted by another page changes nothing', async ({ world }) => {
  const phone = await world.phone('maya');
  await loginPage(phone).getByRole('button', { name: 'Maya', exact: true }).waitFor();
  await phone.evaluate(() => {
    const user = { id: 'mallory', imUserId: 'mallory', name: 'Mallory' };
    const payload = {
      accessToken: 'forged',
      userSig: 'forged',
      sdkAppId: 1,
      imUserId: 'mallory',
      user,
    };
    const message = JSON.stringify({ type: 'LOGIN_SUCCESS', payload });
    const stranger = document.createElement('iframe');
    stranger.srcdoc = `<script>parent.postMessage(${JSON.stringify(message)}, '*');parent.postMessage({message:${JSON.stringify(message)}}, '*')</script>`;
    document.body.append(stranger);
    window.postMessage(message, '*');
  });
  await phone.waitForTimeout(1_000);
  expect(await phone.getByRole('button', { name: 'New chat' }).count()).toBe(0);
  await signIn(phone, 'Maya');
});

journey('a wallet’s return that comes twice signs in once', async ({ world }) => {
  const phone = await world.phone('wallet');
  let signIns = 0;
  phone.context().on('request', (request) => {
    if (request.method() === 'POST' && /wallet.*(login|verify)|login.*wallet/.test(request.url()))
      signIns += 1;
  });
  const wallet = await signInWithOkx(phone);
  // The same link once more, as some wallets hand it over.
  await wallet.route('**/return.html*', async (route) => {
    const link = new URL(route.request().url()).searchParams.get('link');
    await phone.evaluate((text) => {
      const channel = new BroadcastChannel('vorna-links');
      channel.postMessage(text);
      channel.close();
    }, link);
    await route.continue();
  });
  await approve(wallet, 2);
  await isAtTheTabs(phone);
  expect(signIns).toBe(1);
});

journey(
  'a wallet that approves late signs nobody in who has decided otherwise',
  async ({ world }) => {
    const phone = await world.phone('wallet');
    const wallet = await signInWithOkx(phone);
    await signUp(phone, 'Ida Berg');
    await approve(wallet, 2);
    await button(phone, 'Maybe later').click();
    await signOut(phone);
    await loginPage(phone).getByRole('button', { name: 'Maya', exact: true }).waitFor();
    await phone.waitForTimeout(3_000);
    expect(await phone.getByRole('button', { name: 'New chat' }).count()).toBe(0);
  },
);
