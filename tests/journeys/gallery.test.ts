import { expect } from 'vitest';
import { button, goBack, openChat, rowOf, sees, seesNot, signIn, write } from './steps';
import { journey } from './world';

journey(
  'pages without parts of their own have a plain list of chats and a plain chat',
  async ({ world }) => {
    world.services.context.settings.developerPages = true;
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await maya.getByRole('tab', { name: 'Me', exact: true }).click();
    await button(maya, 'Settings').click();
    await button(maya, 'Gallery').click();
    await button(maya, 'Plain chats').click();

    const row = rowOf(maya, 'Leo Tanaka');
    for (const action of ['Mute Chat', 'UnMute Chat']) {
      await row.click({ button: 'right' });
      await button(maya, 'More').click();
      await button(maya, action).click();
    }

    await openChat(maya, 'Leo Tanaka');
    await write(maya, 'Plain but true');
    await sees(leo, 'Plain but true');
    await openChat(leo, 'Maya Lindqvist');
    await write(leo, 'Short and sweet');
    await sees(maya, 'Short and sweet');
    await goBack(maya);

    await openChat(maya, 'Amara Okafor');
    const picture = maya
      .getByRole('img', { name: '[Image]', exact: true })
      .filter({ visible: true });
    await picture.last().click();
    await button(maya, 'Close').click();
    await button(maya, 'Close').waitFor({ state: 'detached' });
    expect(await picture.count()).toBeGreaterThan(0);
    await seesNot(maya, '1 / ');
  },
);
