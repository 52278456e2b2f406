import { expect } from 'vitest';
import { button, goBack, loseAnswer, openChat, rowOf, sees, seesNot, signIn, write } from './steps';
import { journey } from './world';

const GROUP = 'Saturday hikers 🥾';

journey(
  'a group goes to the person who was chosen, whatever was searched for in between',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, GROUP), openChat(leo, GROUP)]);
    const confirm = (action: string) =>
      maya.getByRole('dialog').getByRole('button', { name: action }).click();

    await button(maya, 'Group details').click();
    await button(maya, 'Search members').click();
    await rowOf(maya, 'Leo Tanaka').click();
    await button(maya, 'Private Message').click();
    await maya.getByRole('dialog').waitFor({ state: 'detached' });
    await maya.getByRole('heading', { name: 'Leo Tanaka' }).waitFor();
    await write(leo, 'Seen it');
    await goBack(maya);
    // The group was closed when the private chat took its place.
    await expect.poll(() => rowOf(maya, GROUP).innerText()).toMatch(/^1\b/);

    await openChat(maya, GROUP);
    await button(maya, 'Group details').click();
    await button(maya, 'Transfer ownership').click();
    const handOver = button(maya, 'Transfer ownership');
    const member = (name: string) => maya.getByRole('checkbox').filter({ hasText: name });
    await member('Leo Tanaka').click();
    const search = maya
      .getByRole('searchbox', { name: 'Search members' })
      .filter({ visible: true });
    await search.fill('tom');
    await member('Leo Tanaka').waitFor({ state: 'detached' });
    // A chosen member whom the search hides is no longer chosen, nor is the one in their row.
    expect(await handOver.isDisabled()).toBe(true);
    expect(await member('Tom').getAttribute('aria-checked')).toBe('false');
    await search.fill('');
    await handOver.click();
    await sees(maya, 'Make Leo Tanaka the owner of this group?');
    await confirm('Transfer ownership');
    await sees(maya, 'Leo Tanaka is the owner now');

    await maya.context().setOffline(true);
    await button(maya, 'Leave group').click();
    await confirm('Leave group');
    await sees(maya, /No connection|taking too long/);
    await maya.context().setOffline(false);
    await goBack(maya);
    await write(maya, 'Still here');
    await sees(leo, 'Still here');

    await goBack(maya);
    await maya.getByRole('tab', { name: 'Contacts' }).click();
    await button(maya, 'Group List').click();
    await rowOf(maya, GROUP).click();
    await button(maya, 'Group details').click();
    await button(maya, 'Leave group').click();
    await confirm('Leave group');
    await rowOf(maya, 'Flat 3B').waitFor();
    await rowOf(maya, GROUP).waitFor({ state: 'detached' });
    await button(leo, 'Group details').click();
    await button(leo, 'Disband group').click();
    await leo.getByRole('dialog').getByRole('button', { name: 'Disband group' }).click();
    await rowOf(leo, GROUP).waitFor({ state: 'detached' });
  },
);

journey(
  'a notice to everybody stands above the chat until it is read, and again after a change',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, GROUP), openChat(leo, GROUP)]);
    const announce = async (text: string) => {
      await maya
        .getByRole('textbox', { name: 'Notice Content' })
        .filter({ visible: true })
        .fill(text);
      await loseAnswer(maya, '/settings', 'the line breaks');
      await button(maya, 'Save').click();
      await sees(maya, text);
    };

    await maya.getByText('Details').click();
    await button(maya, 'Edit').click();
    await maya.getByRole('switch', { name: '@all' }).click();
    await announce('Platform 7 now!');
    await sees(leo, 'Notice: Platform 7 now!');
    await sees(leo, /@All The owner updated the notice/);
    await leo.getByText('Notice: Platform 7 now!').click();
    await sees(leo, /Maya Lindqvist/);
    await leo.reload();
    await openChat(leo, GROUP);
    await sees(leo, /@All The owner updated the notice/);
    await seesNot(leo, /^Notice:/);

    await leo.context().setOffline(true);
    await button(maya, 'Edit').click();
    await announce('Platform 9, sorry');
    await goBack(maya);
    await write(maya, 'Run!');
    await leo.context().setOffline(false);
    await sees(leo, 'Notice: Platform 9, sorry');
    await button(maya, 'Group details').click();
    await button(maya, 'Group Notice').click();
    await button(maya, 'Clear notice').click();
    await maya.getByRole('dialog').getByRole('button', { name: 'Clear' }).click();
    await sees(maya, 'No group notice');
    await seesNot(leo, /^Notice:/);
  },
);
