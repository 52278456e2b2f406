import { expect } from 'vitest';
import { button, goBack, openChat, rowOf, sees, signIn, signInByEmail } from './steps';
import { journey } from './world';

const AGREED = 'I accepted your friend request. We can chat now.';

journey('a request is accepted, greeted once, and stands among the contacts', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await maya.getByRole('tab', { name: 'Contacts' }).click();
  await rowOf(maya, 'New Contacts').click();
  await sees(maya, 'Hi Maya, we met at the print fair!');
  await button(maya, 'Accept').click();
  await sees(maya, 'Added');
  await goBack(maya);
  await sees(maya, /Grace/);
  await maya.getByRole('tab', { name: 'Messages' }).click();
  await sees(maya, AGREED);
  const grace = await world.phone('grace');
  await signInByEmail(grace, 'grace');
  await openChat(grace, 'Maya Lindqvist');
  await sees(grace, AGREED);
  await grace.reload();
  await openChat(grace, 'Maya Lindqvist');
  expect(await grace.getByText(AGREED).filter({ visible: true }).count()).toBe(1);
});

journey('nobody is said to have asked before the chat service has answered', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await maya.context().routeWebSocket(/.*/, (line) => void line.close());
  await maya.reload();
  await maya.getByRole('tab', { name: 'Contacts' }).click();
  for (const list of ['New Contacts', 'Blocked List']) {
    await rowOf(maya, list).click();
    await maya.getByLabel('Loading').filter({ visible: true }).first().waitFor();
    expect(await maya.getByText(/^(No friend requests|You haven’t blocked)/).count()).toBe(0);
    await goBack(maya);
  }
  await sees(maya, 'Not connected yet');
});
