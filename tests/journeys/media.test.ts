/*
 * Looks at a chat's pictures as a finger would and then empties the media cache. The journey
 * scrolls until five pictures are found, opens the third, and uses the place shown in the viewer
 * to tell moving a picture from turning to the next.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, goBack, openChat, sees, signIn } from './steps';
import { journey } from './world';

/**
 * Twelve steps give the page a path of moves to follow, where a single jump might not count as a
 * drag.
 */
async function drag(phone: Page, from: [number, number], to: [number, number]) {
  await phone.mouse.move(...from);
  await phone.mouse.down();
  await phone.mouse.move(...to, { steps: 12 });
  await phone.mouse.up();
}

journey(
  'the third of five pictures opens as the third, is looked at closely, and stands in the storage',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, 'Amara Okafor');
    const pictures = maya.getByRole('img', { name: '[Image]', exact: true });
    await expect
      .poll(
        async () => {
          await maya.mouse.move(200, 400);
          await maya.mouse.wheel(0, -600);
          return pictures.count();
        },
        // The list draws what has come near before the next turn.
        { interval: 250 },
      )
      .toBe(5);
    await pictures.nth(2).click();
    const shown = (place: string) => maya.getByRole('img', { name: `[Image] ${place}` }).waitFor();
    await shown('3 / 5');

    // After a double tap the drag of 240 pixels moves the enlarged picture and the place stays '3
    // / 5'. A second double tap undoes this, and the same distance turns to '4 / 5'.
    await maya.mouse.dblclick(195, 420);
    await maya.waitForTimeout(400);
    await drag(maya, [300, 400], [60, 460]);
    await shown('3 / 5');
    await maya.mouse.dblclick(195, 420);
    await maya.waitForTimeout(400);
    await drag(maya, [300, 400], [60, 400]);
    await shown('4 / 5');
    await maya.keyboard.press('Escape');

    await goBack(maya);
    await maya.getByText('Me', { exact: true }).filter({ visible: true }).click();
    await maya.getByText('Settings').filter({ visible: true }).click();
    await maya.getByText('Storage').filter({ visible: true }).click();
    // Something has to be stored first, or the '0 B' below would prove nothing.
    await sees(maya, /Media cache \d.* KB/);
    await button(maya, 'Clear cache').click();
    await maya.getByRole('dialog').getByRole('button', { name: 'Clear cache' }).click();
    await sees(maya, 'Media cache 0 B');
  },
);
