import type { Locator, Page } from 'playwright-core';
import { SEED_PASSWORD } from '@/local/seed/seedWorld';
import type { World } from './phones';

const PATIENCE_MS = 30_000;

/** The hosted sign-in page lies in a frame of its own. */
export const loginPage = (phone: Page) => phone.frameLocator('iframe[title="Vorna"]');

/** Screens below the one on top stay in the page, unseen; what lies under a dialog can't be touched. */
export const button = (phone: Page, name: string | RegExp): Locator =>
  phone
    .getByRole('button', { name })
    .and(phone.locator(':not([inert] *)'))
    .filter({ visible: true })
    .first();

export const sees = (phone: Page, text: string | RegExp, timeout = PATIENCE_MS): Promise<void> =>
  phone.getByText(text).filter({ visible: true }).first().waitFor({ timeout });

export const seesNot = (phone: Page, text: string | RegExp): Promise<void> =>
  phone
    .getByText(text)
    .filter({ visible: true })
    .first()
    .waitFor({ state: 'detached', timeout: PATIENCE_MS });

/** What the chat service calls one of the people who live on a fresh machine. */
export const idOf = (world: World, name: string): string =>
  world.services.context.accounts.byEmail(`${name}@vorna.local`)?.imUserId ?? '';

/** Signs in as one of the people who live on a fresh machine. */
export async function signIn(phone: Page, firstName: string): Promise<void> {
  await loginPage(phone).getByRole('button', { name: firstName, exact: true }).click();
  await isAtTheTabs(phone);
}

/** For the people whom the sign-in page does not offer. */
export async function signInByEmail(phone: Page, name: string): Promise<void> {
  const page = loginPage(phone);
  await page.getByLabel('E-mail').fill(`${name}@vorna.local`);
  await page.getByLabel('Password').fill(SEED_PASSWORD);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await isAtTheTabs(phone);
}

export async function signUp(phone: Page, name: string): Promise<void> {
  const page = loginPage(phone);
  await page.getByRole('button', { name: 'New here? Create an account' }).click();
  await page.getByLabel('Your name').fill(name);
  await page.getByLabel('E-mail').fill(`${name.replace(/\W+/g, '.')}@example.com`);
  await page.getByLabel('Password').fill('three-blue-boats');
  await page.getByRole('button', { name: 'Create account' }).click();
  await isAtTheTabs(phone);
}

/** Also when something already asks to be answered above them. */
export const isAtTheTabs = (phone: Page): Promise<void> =>
  phone
    .getByRole('button', { name: 'New chat' })
    // Invited people are taken to the task center at once.
    .or(phone.getByText('Points balance'))
    .first()
    .waitFor();

export const rowOf = (phone: Page, name: string): Locator =>
  phone
    .getByRole('button')
    .filter({ has: phone.getByText(name, { exact: true }), visible: true })
    .first();

export async function openChat(phone: Page, name: string): Promise<void> {
  await rowOf(phone, name).click();
  await phone.getByRole('heading', { name }).filter({ visible: true }).waitFor();
}

export async function write(phone: Page, ...texts: string[]): Promise<void> {
  const field = phone.getByRole('textbox', { name: 'Send a message' });
  // A sheet that still fades away keeps the keyboard to itself.
  await phone.getByRole('dialog').first().waitFor({ state: 'detached' });
  await field.click();
  for (const text of texts) {
    await field.fill(text);
    await field.press('Enter');
  }
}

/** Calls whoever the open chat is with. */
export async function call(phone: Page, kind: 'Voice call' | 'Video call'): Promise<void> {
  await button(phone, 'More').click();
  await button(phone, 'Call').click();
  await button(phone, kind).click();
}

export const goBack = (phone: Page): Promise<void> => button(phone, 'Back').click();

export async function signOut(phone: Page): Promise<void> {
  await phone.getByRole('tab', { name: 'Me', exact: true }).click();
  await button(phone, 'Settings').click();
  await button(phone, 'Log out').click();
  await phone.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();
}

/** Opens the wallet's own window from the sign-in page. */
export async function signInWithOkx(phone: Page): Promise<Page> {
  await loginPage(phone).getByRole('button', { name: 'Wallet' }).click();
  const opened = phone.context().waitForEvent('page');
  await phone.getByText('OKX').filter({ visible: true }).first().click();
  return opened;
}

/** The test wallet asks one thing after another: an account, then a signature. */
export async function approve(wallet: Page, times = 1): Promise<void> {
  for (let time = 0; time < times; time += 1) {
    await wallet.getByRole('button', { name: 'Approve' }).click();
  }
}

/** Draws the list in sight down from its beginning, which reads it again. */
export async function pullDown({ mouse }: Page): Promise<void> {
  await mouse.move(200, 200);
  await mouse.down();
  await mouse.move(200, 420, { steps: 10 });
  await mouse.up();
}

/** Takes a screenshot if SHOTS names a folder for it. */
export async function shot(phone: Page, name: string): Promise<void> {
  const folder = process.env.SHOTS;
  if (folder) await phone.screenshot({ path: `${folder}/${name}.png` });
}

type Loss = 'the line breaks' | 'a proxy fails' | 'a page comes instead';

/** The service does what it is asked, and the phone doesn't hear so. */
export const loseAnswer = (phone: Page, path: string, how: Loss) =>
  phone.route(
    `**${path}`,
    async (route) => {
      const response = await route.fetch();
      if (how === 'the line breaks') return route.abort('connectionreset');
      const status = how === 'a proxy fails' ? 502 : 200;
      return route.fulfill({ response, status, body: '<html>Please wait</html>' });
    },
    { times: 1 },
  );
