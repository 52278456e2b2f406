/*
 * Plays journeys in which the server may do its work while the app never gets the answer, and in
 * which scripts fail to load. In the first journey loseAnswer is given a path and a kind of
 * failure ahead of the tap that sends the request, and the outcome is then read from the screen or
 * from the server's own account. Its sections run in order on the same signed-in phones, so one
 * has to end where the next begins. The other two journeys block a script by a route, then let it
 * through and recover by Retry.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  button,
  goBack,
  loginPage,
  loseAnswer,
  openChat,
  rowOf,
  sees,
  shot,
  signIn,
} from './steps';
import { journey } from './world';

/**
 * The match is exact because Playwright otherwise takes a name as a case-insensitive substring,
 * and 'Me' would then also hit 'Moments'.
 */
const tab = (phone: Page, name: string) => phone.getByRole('tab', { name, exact: true }).click();

journey(
  'what has worked is never called a failure, whatever becomes of the answer',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);

    await openChat(maya, 'Saturday hikers 🥾');
    await button(maya, 'Group details').click();
    // The loss is prepared before the taps that disband the group. Prepared afterwards, it could
    // miss the request and the answer would come through whole.
    await loseAnswer(maya, '/api/im/group/dismiss', 'a page comes instead');
    await button(maya, 'Disband group').click();
    await maya.getByRole('dialog').getByText('Disband group').click();
    await sees(maya, 'Group disbanded');
    await shot(maya, 'disbanded');

    const { accounts, im } = world.services.context;
    const jonas = accounts.byVornaId('jonas_vik')?.imUserId ?? '';
    // Jonas's profile is changed directly in the server's data, so that adding him needs his
    // consent. The button is then expected to end at 'Sent', a request that waits, and not at a
    // friendship made at once.
    im.people.updateProfile(jonas, { allowType: 'AllowType_Type_NeedConfirm' });
    await button(maya, 'New chat').click();
    const search = maya.getByPlaceholder('Vorna ID or e-mail address');
    await search.fill('jonas_vik');
    await search.press('Enter');
    await rowOf(maya, 'Jonas Vik').click();
    await loseAnswer(maya, '/api/im/friend/add', 'a proxy fails');
    const card = maya.getByRole('dialog');
    await card.getByRole('button', { name: 'Add Friend' }).click();
    await card.getByRole('button', { name: 'Sent' }).waitFor();
    await shot(maya, 'requested');
    await maya.keyboard.press('Escape');

    await tab(maya, 'Me');
    await button(maya, 'Maya Lindqvist').click();
    await rowOf(maya, 'Edit Vorna ID').click();
    await maya.getByRole('textbox', { name: 'Vorna ID' }).fill('maya_by_the_sea');
    // OK waits for this word, so that the new ID isn't confirmed while it is still being checked.
    await sees(maya, 'Format valid and available');
    await button(maya, 'OK').click();
    await loseAnswer(maya, '/api/user/vorna-id', 'the line breaks');
    await button(maya, 'OK').click();
    // The waiting time and the new ID both have to show, which means that the change counts as
    // done although its answer broke off.
    await sees(maya, /retry after \d+ days/);
    await sees(maya, '@maya_by_the_sea');
    await shot(maya, 'id');
    // Reads the picture from the server's account at each call. The account is looked up by the
    // new ID, so this works only after the change of ID above.
    const portrait = () => accounts.byVornaId('maya_by_the_sea')?.profileImage ?? '';
    const before = portrait();
    await loseAnswer(maya, '/api/user/avatar', 'the line breaks');
    // The wait for the file chooser starts before the tap and is awaited after it. Started later,
    // it could miss the event.
    const chooser = maya.waitForEvent('filechooser');
    await button(maya, 'Change picture').click();
    await (await chooser).setFiles('assets/readme/vorna.webp');
    // First the server has to hold another picture than before, which shows that the upload
    // arrived. Then portrait() gives the new value, and an image with that source has to appear in
    // the app.
    await expect.poll(portrait).not.toBe(before);
    await maya.keyboard.press('Escape');
    await maya.locator(`img[src*="${portrait()}"]`).first().waitFor();

    await tab(maya, 'Moments');
    await button(maya, /^Post$/).click();
    await maya.getByRole('textbox', { name: /happening/ }).fill('Low tide');
    await loseAnswer(maya, '/api/social/posts', 'the line breaks');
    await button(maya, 'Publish').click();
    await sees(maya, 'Published');
    await sees(maya, 'Low tide');
    await tab(maya, 'Me');

    await button(maya, 'Invite Friends').click();
    await button(maya, /Lottery chances/).click();
    await sees(maya, '1 draws left');
    // A single draw is left, so the win that shows after the proxy's failure has to come from the
    // spin whose answer was lost.
    await loseAnswer(maya, '/lottery/draw', 'a proxy fails');
    await button(maya, 'Spin').click();
    await sees(maya, 'You won');
    await shot(maya, 'won');
    await button(maya, 'OK').click();
    // Two steps back undo the two taps on 'Invite Friends' and the lottery, which brings the
    // wallet's row within reach again.
    await goBack(maya);
    await goBack(maya);

    await rowOf(maya, 'My Wallet').click();
    await button(maya, 'Manage tokens').click();
    await loseAnswer(maya, '/visibility', 'the line breaks');
    await maya.getByRole('switch', { name: 'VTC' }).click();
    await sees(maya, 'Token is now hidden');
    // The message alone could be right while the switch is wrong, so the switch itself has to
    // stand at off as well.
    await maya.getByRole('switch', { name: 'VTC', checked: false }).waitFor();
    await shot(maya, 'hidden');
    await goBack(maya);
    await goBack(maya);

    await button(maya, 'Settings').click();
    await button(maya, 'Privacy').click();
    await loseAnswer(maya, '/api/social/me/privacy', 'the line breaks');
    await button(maya, /^Follower list/).click();
    await maya.getByRole('radio', { name: 'Only me' }).click();
    // The row's name has to begin with the setting and also contain the new choice, so this waits
    // until the row shows what was chosen.
    await button(maya, /^Follower list.*Only me/).waitFor();
    await goBack(maya);
    await button(maya, 'Help & feedback').click();
    await button(maya, /^Account appeal/).click();
    await button(maya, 'Appeal').click();
    const why = maya.getByRole('textbox').filter({ visible: true }).first();
    await why.fill('It is a drawing of mine.');
    // The appeal arrives, but its answer is lost, and so is every check whether it is there.
    await maya.route('**/api/ugc/appeals**', async (route) => {
      // A POST is carried to the server and its result dropped, while other requests are aborted
      // without being sent. The appeal therefore exists, but the app can't find out, and the
      // honest word is 'may have worked'.
      if (route.request().method() === 'POST') await route.fetch();
      await route.abort();
    });
    await button(maya, 'Submit appeal').click();
    await sees(maya, /may have worked/);
    await shot(maya, 'unconfirmed');
    await maya.unroute('**/api/ugc/appeals**');
    // The same appeal is sent again with the way clear. The server has it from the first time, and
    // the second try still has to end at a number and not at an error.
    await button(maya, 'Submit appeal').click();
    await sees(maya, /Appeal #/);
    await shot(maya, 'appealed');

    await loseAnswer(leo, '/api/call/start', 'the line breaks');
    await openChat(leo, 'Maya Lindqvist');
    await button(leo, 'More').click();
    await button(leo, 'Call').click();
    await button(leo, 'Voice call').click();
    // Maya can accept only if the call was started on the server, whatever Leo's phone heard of
    // it. Both then have to show the running time, still within its first minute.
    await button(maya, 'Accept').click();
    await Promise.all([sees(maya, /Voice call · 00:/), sees(leo, /Voice call · 00:/)]);
    await shot(leo, 'talks');
    await button(leo, 'End').click();

    await goBack(leo);
    await tab(leo, 'Me');
    await button(leo, 'Settings').click();
    await button(leo, /^Account/).click();
    await button(leo, 'Deactivate Account').click();
    await loseAnswer(leo, '/account/delete', 'a proxy fails');
    await button(leo, 'Confirm Deactivation').click();
    // The login page is the sign that the app took the account for deleted, although a failing
    // proxy answered in the server's place.
    await loginPage(leo).getByLabel('E-mail').waitFor();
    await shot(leo, 'left');
  },
);

journey('a tab that is older than an update finds its way to the new pages', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  let isOld = true;
  // The Task Center's script answers 404 while isOld holds, as a file with a hashed name does once
  // a newer build has replaced it. The flag is read at each request, so changing it is enough and
  // the route can stay.
  await maya.route('**/TaskCenterScreen-*.js', (route) =>
    isOld ? route.fulfill({ status: 404 }) : route.continue(),
  );
  await tab(maya, 'Me');
  await button(maya, 'Task Center').click();
  const again = button(maya, 'Retry');
  await again.waitFor();
  // Retry has to load the whole page anew, and the flag falls only when that load has come. The
  // listener is set before the tap so that the event isn't missed.
  const loaded = maya.waitForEvent('load').then(() => (isOld = false));
  await again.click();
  await loaded;
  await tab(maya, 'Me');
  await button(maya, 'Task Center').click();
  await sees(maya, 'Points balance');
});

journey('an app that gets lost on its way says so and comes again', async ({ world }) => {
  const lost = '**/js/web/index-*.js';
  const phone = await world.phone('maya', {
    // The route goes in through `before`, because one that is added after world.phone has returned
    // could be too late for the app's first script.
    before: (context) => context.route(lost, (route) => route.abort()),
  });
  await sees(phone, 'Page failed to load, please check network and retry');
  await shot(phone, 'lost');
  await phone.context().unroute(lost);
  await phone.getByRole('link', { name: 'Retry' }).click();
  // Signing in shows that the app really runs after the retry, and not just that the error is
  // gone.
  await signIn(phone, 'Maya');
});
