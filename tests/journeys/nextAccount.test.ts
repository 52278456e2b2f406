import { expect } from 'vitest';
import type { World } from './phones';
import { button, loginPage, openChat, rowOf, sees, seesNot, signIn, signOut } from './steps';
import { journey } from './world';

async function control(world: World, path: string, body: object): Promise<void> {
  const answer = await fetch(`${world.apiAddress}/control/${path}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
  expect(answer.status).toBe(200);
}

journey(
  'what lay open on a phone that was signed out is not there for the next one',
  async ({ world }) => {
    const phone = await world.phone('shared');
    await signIn(phone, 'Maya');
    await openChat(phone, 'Leo Tanaka');
    await phone.getByText('Frame is your job then').click({ delay: 700 });
    await phone.getByRole('menuitem', { name: 'Forward' }).click();
    await sees(phone, 'Recent chats');
    await control(world, 'accounts/maya_lind/end', { kind: 'multipleDevice' });
    await button(phone, 'OK').click();
    await signIn(phone, 'Leo');
    await openChat(phone, 'Maya Lindqvist');
    expect(await phone.getByText('Recent chats').count()).toBe(0);
  },
);

journey(
  'a session that ends in the middle of a swipe leaves buttons that react',
  async ({ world }) => {
    const phone = await world.phone('shared');
    await signIn(phone, 'Maya');
    const row = rowOf(phone, 'Leo Tanaka');
    const { y } = (await row.boundingBox()) ?? { y: 0 };
    await phone.mouse.move(300, y + 30);
    await phone.mouse.down();
    await phone.mouse.move(200, y + 30, { steps: 8 });
    await sees(phone, 'Mute');
    await control(world, 'accounts/maya_lind/end', { kind: 'multipleDevice' });
    await row.waitFor({ state: 'detached' });
    await phone.mouse.up();
    await button(phone, 'OK').click();
    await signIn(phone, 'Leo');
  },
);

journey(
  'what was begun on a slow line before a log-out ends as its owner meant it',
  async ({ world }) => {
    const [phone, leo] = await Promise.all([world.phone('shared'), world.phone('leo')]);
    await Promise.all([signIn(phone, 'Maya'), signIn(leo, 'Leo')]);

    await openChat(phone, 'Leo Tanaka');
    await control(world, 'answers', { path: '/api/call/start', delayMs: 6000 });
    const asked = phone.waitForRequest(/\/api\/call\/start/);
    for (const name of ['More', 'Call', 'Voice call']) await button(phone, name).click();
    await asked;
    // By the one who began it: anybody else is refused, and it would go on ringing.
    const withdrawn = phone.waitForResponse(
      (answer) => answer.url().endsWith('/cancel') && answer.status() === 200,
      { timeout: 0 },
    );
    await button(phone, 'Cancel').click();
    await button(phone, 'Back').click();

    await phone.getByRole('tab', { name: 'Me', exact: true }).click();
    for (const name of ['Settings', 'Privacy']) await button(phone, name).click();
    await button(phone, /^Follower list.*Everyone/).waitFor();
    // The second one waits for its turn by the time of the log-out.
    await control(world, 'answers', { path: '/api/social/me/privacy', delayMs: 4000 });
    for (const list of ['Following list', 'Follower list']) {
      await button(phone, new RegExp(`^${list}`)).click();
      await phone
        .getByRole('dialog', { name: list })
        .getByRole('radio', { name: 'Only me' })
        .click();
    }
    await button(phone, 'Back').click();
    await button(phone, 'Back').click();
    await signOut(phone);
    await signIn(phone, '陈文静');
    await withdrawn;
    await seesNot(leo, 'Invites you to a voice call');

    await signOut(phone);
    await loginPage(phone).getByRole('button', { name: 'Maya', exact: true }).waitFor();
    await signIn(phone, 'Maya');
    await phone.getByRole('tab', { name: 'Me', exact: true }).click();
    for (const name of ['Settings', 'Privacy']) await button(phone, name).click();
    await expect.poll(() => phone.getByText('Only me', { exact: true }).count()).toBe(2);
  },
);
