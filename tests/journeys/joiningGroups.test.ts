import type { Page } from 'playwright-core';
import { button, goBack, openChat, rowOf, sees, seesNot, signIn } from './steps';
import { journey } from './world';

const GROUP = 'Kite makers';

async function found(phone: Page, people: readonly string[]) {
  await button(phone, 'New chat').click();
  await button(phone, 'New Group').click();
  for (const name of people) await phone.getByRole('checkbox').filter({ hasText: name }).click();
  await button(phone, 'Next').click();
  await phone.getByRole('textbox', { name: 'Enter group Name' }).fill(GROUP);
  await button(phone, 'Group Type').click();
  await phone.getByRole('radio', { name: /Public/ }).click();
  await button(phone, 'Create').click();
  await phone.getByRole('heading', { name: GROUP }).filter({ visible: true }).waitFor();
}

async function search(phone: Page) {
  await button(phone, 'New chat').click();
  await phone.getByRole('tab', { name: 'Search Groups' }).click();
  const field = phone.getByRole('searchbox', { name: 'Search group name or ID' });
  await field.fill(GROUP);
  await field.press('Enter');
  await button(phone, 'Join').waitFor();
}

async function choose(phone: Page, row: string, option: string) {
  await button(phone, row).click();
  await phone.getByRole('radio', { name: option }).click();
  await phone.getByRole('dialog').waitFor({ state: 'detached' });
  await button(phone, `${row} ${option}`).waitFor();
}

journey(
  'people come into a group when somebody there lets them, and in no other way',
  async ({ world }) => {
    const [maya, leo, wen, haoran] = await Promise.all(
      ['maya', 'leo', 'wen', 'haoran'].map((name) => world.phone(name)),
    );
    if (!maya || !leo || !wen || !haoran) throw new Error('four phones are needed');
    await Promise.all([
      signIn(maya, 'Maya'),
      signIn(leo, 'Leo'),
      signIn(wen, '陈文静'),
      signIn(haoran, '李浩然'),
    ]);
    await found(maya, ['Leo Tanaka']);
    await button(maya, 'Group details').click();
    await choose(maya, 'Joining', 'Admins approve');
    await choose(maya, 'Inviting', 'Admins approve');
    await goBack(maya);

    await search(wen);
    await maya.context().setOffline(true);
    await button(wen, 'Join').click();
    await button(wen, 'Requested').waitFor();
    await maya.context().setOffline(false);
    await button(maya, /applied to join the group/).click();
    await button(maya, 'Approve').click();
    await sees(maya, 'No more pending join requests');
    await rowOf(wen, GROUP).waitFor();

    await search(haoran);
    await button(haoran, 'Join').click();
    await sees(maya, '李浩然');
    await button(maya, 'Reject').click();
    await seesNot(maya, '李浩然');

    await openChat(leo, GROUP);
    await button(leo, 'Group details').click();
    await button(leo, 'Invite members').click();
    await leo.getByRole('checkbox').filter({ hasNotText: '李浩然' }).first().click();
    await button(leo, 'Invite (1)').click();
    await sees(leo, '1 submitted, waiting for admin approval');
    await sees(maya, 'Invited by Leo Tanaka');
    await button(maya, 'Approve').click();
    await sees(maya, 'No more pending join requests');
    await sees(leo, '4 members');

    // The search on his phone is older than the closed door.
    await haoran.reload();
    await search(haoran);
    await goBack(maya);
    await button(maya, 'Group details').click();
    await choose(maya, 'Joining', 'Nobody can join');
    for (const name of ['Join', 'Not Available']) {
      await button(haoran, name).click();
      await sees(haoran, 'This group does not allow users to join voluntarily');
      await button(haoran, 'OK').click();
    }
  },
);
