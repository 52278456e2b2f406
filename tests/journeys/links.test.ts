import { expect } from 'vitest';
import { button, idOf, sees, seesNot, signIn, signUp, write } from './steps';
import { journey } from './world';

journey('an invite link opened before the sign-up counts once after it', async ({ world }) => {
  const code = idOf(world, 'maya').slice(0, 8);
  const phone = await world.phone('invited', { path: `/invite?code=${code}` });
  const bound: string[] = [];
  phone.on('request', (request) => {
    if (request.url().endsWith('/invite/bind')) bound.push(request.postData() ?? '');
  });
  await signUp(phone, 'Ida Berg');
  await sees(phone, 'Invite code bound successfully');
  await phone.reload();
  await sees(phone, 'No conversations yet');
  await phone.waitForTimeout(1_000);
  await seesNot(phone, 'Bind invite code');
  expect(bound).toHaveLength(1);
});

journey('a tapped notification opens its chat above whatever is open', async ({ world }) => {
  const { im } = world.services.context;
  const phone = await world.phone('maya', {
    async before(context) {
      // The system shows notifications outside the page: this one keeps them at hand.
      await context.addInitScript(() => {
        class Shown {
          static permission = 'granted';
          static requestPermission = async () => 'granted';
          onclick?: () => void;
          constructor(readonly title: string) {
            Object.assign(window, { shown: this });
          }
          close() {}
        }
        Object.assign(window, { Notification: Shown });
      });
    },
  });
  await signIn(phone, 'Maya');
  await button(phone, 'New chat').click();
  await sees(phone, 'New Group');
  await phone.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
  });
  im.sendText(idOf(world, 'tom'), idOf(world, 'maya'), 'Look out of the window!');
  await phone.waitForFunction(() => 'shown' in window);
  await phone.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'visible', configurable: true });
    const { shown } = window as unknown as { shown: { title: string; onclick(): void } };
    if (shown.title === 'Tom Becker') shown.onclick();
  });
  await phone.getByRole('heading', { name: 'Tom Becker' }).waitFor();
  await sees(phone, 'Look out of the window!');
  await write(phone, 'A rainbow');
  await sees(phone, 'A rainbow');
});
