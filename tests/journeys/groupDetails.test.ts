import { expect } from 'vitest';
import { button, goBack, openChat, rowOf, sees, signIn, write } from './steps';
import { journey } from './world';

const GROUP = 'Saturday hikers 🥾';

journey(
  'a group hears its new notice, and goes on when its owner hands it over and leaves',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, GROUP), openChat(leo, GROUP)]);
    const confirm = (action: string) =>
      maya.getByRole('dialog').getByRole('button', { name: action }).click();

    await maya.getByText('Details').click();
    await button(maya, 'Edit Group Notice').click();
    await maya.getByRole('textbox', { name: 'Edit Group Notice' }).fill('Platform 7 now!');
    await confirm('Save');
    await sees(leo, 'Notice: Platform 7 now!');
    await goBack(maya);

    await button(maya, 'Group details').click();
    await rowOf(maya, 'Leo Tanaka').click();
    await button(maya, 'Private Message').click();
    await maya.getByRole('heading', { name: 'Leo Tanaka' }).waitFor();
    await write(leo, 'Seen it');
    await goBack(maya);
    // The group was closed when the private chat took its place.
    await expect.poll(() => rowOf(maya, GROUP).innerText()).toMatch(/^1\b/);

    await openChat(maya, GROUP);
    await button(maya, 'Group details').click();
    await rowOf(maya, 'Leo Tanaka').click();
    await button(maya, 'Transfer ownership').click();
    await confirm('OK');
    await button(maya, 'Leave group').click();
    await confirm('Leave group');
    await rowOf(maya, GROUP).waitFor({ state: 'detached' });
    await button(leo, 'Group details').click();
    await button(leo, 'Disband group').waitFor();
  },
);
