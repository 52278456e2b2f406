import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import {
  button,
  goBack,
  idOf,
  loseAnswer,
  openChat,
  rowOf,
  sees,
  signIn,
  signUp,
  write,
} from './steps';
import { journey } from './world';

/** The number of new things may follow a tab's name. */
const tab = (phone: Page, name: string) =>
  phone.getByRole('tab', { name: new RegExp(`^${name}(,|$)`) }).click();
const inCard = (phone: Page, name: string | RegExp) =>
  phone.getByRole('dialog').getByRole('button', { name, exact: true }).last();

async function choosePrivacy(phone: Page, rule: string, choice: string) {
  await tab(phone, 'Me');
  await rowOf(phone, 'Settings').click();
  await rowOf(phone, 'Privacy').click();
  await rowOf(phone, rule).click();
  await phone.getByRole('radio', { name: choice }).click();
  await sees(phone, choice);
  await goBack(phone);
  await goBack(phone);
}

async function ask(phone: Page, vornaId: string, name: string) {
  await tab(phone, 'Contacts');
  await rowOf(phone, 'New Contacts').click();
  const field = phone.getByPlaceholder('Vorna ID or e-mail address');
  await field.fill(vornaId);
  await field.press('Enter');
  await rowOf(phone, name).click();
  await button(phone, 'Add Friend').click();
}

journey('a stranger is let in: one greeting from each, in order, also later', async ({ world }) => {
  const [leo, nia] = await Promise.all([world.phone('leo'), world.phone('nia')]);
  await Promise.all([signIn(leo, 'Leo'), signUp(nia, 'Nia Cole')]);
  await button(nia, 'Maybe later').click();
  await choosePrivacy(leo, 'Friend verification', 'Approval required');
  await ask(nia, 'leo_tanaka', 'Leo Tanaka');
  await button(nia, 'Sent').waitFor();
  // The one who asked is away while the other one agrees.
  await nia.goto('about:blank');
  await tab(leo, 'Contacts');
  await rowOf(leo, 'New Contacts').click();
  await sees(leo, "I'm Nia Cole");
  const row = leo.getByText("I'm Nia Cole").locator('xpath=ancestor::*[.//*[text()="Accept"]][1]');
  await row.getByRole('button', { name: 'Accept' }).click();
  await nia.goto(world.address);
  await openChat(nia, 'Leo Tanaka');
  await sees(nia, 'I accepted your friend request. We can chat now.');
  await sees(nia, "I'm Nia Cole");
  await nia.reload();
  await openChat(nia, 'Leo Tanaka');
  await nia.waitForTimeout(3000);
  expect(await nia.getByText("I'm Nia Cole").filter({ visible: true }).count()).toBe(1);
});

journey(
  'whom a friend has removed can ask again in a group, or remove them too',
  async ({ world }) => {
    const { im } = world.services.context;
    const [maya, leo] = [idOf(world, 'maya'), idOf(world, 'leo')];
    im.as(leo, 'deleteFriends', { userIDList: [maya], type: TYPES.SNS_DELETE_TYPE_SINGLE });
    im.as(leo, 'updateMyProfile', { allowType: TYPES.ALLOW_TYPE_NEED_CONFIRM });
    const phone = await world.phone('maya');
    await signIn(phone, 'Maya');
    await openChat(phone, 'Saturday hikers 🥾');
    await button(phone, 'Group details').click();
    await button(phone, 'Search members').click();
    await rowOf(phone, 'Leo Tanaka').click();
    await loseAnswer(phone, '/api/im/friend/add', 'a proxy fails');
    await inCard(phone, 'Add Friend').click();
    await inCard(phone, 'Sent').waitFor();
    im.as(leo, 'acceptFriend', { userID: maya, type: TYPES.SNS_APPLICATION_AGREE_AND_ADD });
    await inCard(phone, /^(Sent|Add Friend)$/).waitFor({ state: 'detached' });
    await inCard(phone, 'More').click();
    await button(phone, 'Remove Friend').waitFor();
  },
);

journey('who is blocked writes to nobody, until they are let back', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await openChat(maya, 'Leo Tanaka');
  await button(maya, 'Contact settings').click();
  await rowOf(maya, 'Block').click();
  await maya.getByRole('alert').getByRole('button', { name: 'Block' }).click();
  await sees(maya, /Added to block list/);
  await openChat(leo, 'Maya Lindqvist');
  await write(leo, 'Are you there?');
  await sees(leo, /not accept|blocked|declined|reject/i);
  await rowOf(maya, 'Unblock').click();
  await sees(maya, /Removed from block list/);
  await write(leo, 'And now?');
  await maya.keyboard.press('Escape');
  await sees(maya, 'And now?');
  expect(await maya.getByText('Are you there?').count()).toBe(0);
  const reports = await fetch(`${world.apiAddress}/control/reports`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: '{}',
  });
  expect(await reports.json()).toMatchObject([{ source: 'block', detail: 'user_block' }]);
});

journey('a changed profile is what others see at once', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await tab(maya, 'Me');
  await button(maya, 'Maya Lindqvist').click();
  await inCard(maya, 'Edit Profile').click();
  await maya.getByRole('textbox', { name: 'Name', exact: true }).fill('Maya L.');
  await rowOf(maya, 'Region').click();
  await maya.getByRole('radio', { name: 'Brazil' }).click();
  await maya.getByRole('radio', { name: 'Rio de Janeiro' }).first().click();
  await maya.getByRole('radio', { name: 'Niterói' }).click();
  await button(maya, 'Done').click();
  await button(maya, 'Save').click();
  await sees(maya, 'Brazil Rio de Janeiro Niterói');
  await rowOf(maya, 'Edit Vorna ID').click();
  await maya.getByRole('textbox', { name: 'Vorna ID' }).fill('Maya By The Sea');
  await sees(maya, 'Format valid and available');
  await button(maya, 'OK').click();
  await sees(maya, '@mayabythesea');
  await button(maya, 'OK').click();
  await sees(maya, /retry after \d+ days/);
  await tab(leo, 'Contacts');
  await rowOf(leo, 'Maya L.').click();
  await sees(leo, 'Brazil Rio de Janeiro Niterói');
  await sees(leo, /@mayabythesea/);
});
