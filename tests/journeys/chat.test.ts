import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { textTo } from '@/local/im/testService';
import { TYPES } from '@/platform/im/constants';
import {
  button,
  call,
  goBack,
  idOf,
  isAtTheTabs,
  openChat,
  rowOf,
  sees,
  seesNot,
  signIn,
  signInByEmail,
  write,
} from './steps';
import { journey } from './world';

journey(
  'two people talk: a text and a picture arrive, and reading them clears the badge',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);

    await openChat(leo, 'Maya Lindqvist');
    await write(leo, 'The tent is dry again');
    await sees(maya, 'The tent is dry again');
    const row = rowOf(maya, 'Leo Tanaka');
    await expect.poll(() => row.innerText()).toMatch(/^3\b/);

    await row.click();
    await write(maya, 'Then we can go!');
    await sees(leo, 'Then we can go!');
    const pictures = maya.getByRole('img', { name: '[Image]' }).filter({ visible: true });
    const before = await pictures.count();
    const chooser = leo.waitForEvent('filechooser');
    await button(leo, 'More').click();
    await button(leo, 'Album').click();
    await (await chooser).setFiles('assets/brand/vorna-mark-color.png');
    await expect.poll(() => pictures.count()).toBeGreaterThan(before);

    const { im } = world.services.context;
    const conversationID = `C2C${idOf(world, 'leo')}`;
    const chat = () => im.as(idOf(world, 'maya'), 'getConversation', { conversationID });
    await expect.poll(() => chat().unreadCount).toBe(0);
    await maya.goBack();
    await maya.reload();
    await isAtTheTabs(maya);
    await expect
      .poll(() => rowOf(maya, 'Leo Tanaka').innerText())
      .toMatch(/^Leo Tanaka[^]*\[Image\]/);
  },
);

journey(
  'what comes while its reader looks elsewhere is read once they are back',
  async ({ world }) => {
    const { im } = world.services.context;
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    const [me, leo] = [idOf(world, 'maya'), idOf(world, 'leo')];
    const group = im
      .as(me, 'getGroups', null)
      .find(({ name }) => name.startsWith('Saturday hikers'));
    const { name: hikers, groupID } = group ?? expect.unreachable();
    const page = (name: string) => [() => button(maya, name).click(), () => goBack(maya)] as const;
    const picture = maya.getByRole('img', { name: '[Image]' }).filter({ visible: true }).last();
    const toNewest = button(maya, 'To the newest message, 1 new');
    const scrollUp = async () => {
      await maya.mouse.move(195, 400);
      await maya.mouse.wheel(0, -600);
    };
    for (const [chat, conversationType, to, ...asides] of [
      [
        'Leo Tanaka',
        'C2C',
        me,
        page('Contact settings'),
        [() => picture.click(), () => maya.keyboard.press('Escape')],
        // A small call leaves the chat in view.
        [() => call(maya, 'Voice call'), () => button(maya, 'Back to the app').click()],
        [scrollUp, () => toNewest.click()],
      ],
      [hikers, 'GROUP', groupID, page('Group details')],
    ] as const) {
      const conversationID = conversationType + (to === me ? leo : to);
      const unread = () => im.as(me, 'getConversation', { conversationID }).unreadCount;
      await openChat(maya, chat);
      await expect.poll(unread).toBe(0);
      for (const [lookAside, lookBack] of asides) {
        await lookAside();
        await maya.waitForTimeout(500);
        im.as(leo, 'sendMessage', { ...textTo(to, 'Are you there?'), conversationType });
        // Longer than the phone waits before it tells what has been read.
        await maya.waitForTimeout(1000);
        expect(unread()).toBe(1);
        await lookBack();
        await expect.poll(unread).toBe(0);
      }
      await goBack(maya);
    }
  },
);

journey(
  'both read their talk in one order, though one of them had no network',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, 'Leo Tanaka'), openChat(leo, 'Maya Lindqvist')]);
    await write(leo, 'Seven at the pier?');
    await sees(maya, 'Seven at the pier?');
    await maya.context().setOffline(true);
    await write(maya, 'Shall we cancel?');
    await write(leo, 'Seven is fine with Tom');
    // Sent after hers, it would rightly stand below.
    const { im } = world.services.context;
    const conversationID = `C2C${idOf(world, 'leo')}`;
    const written = () => im.as(idOf(world, 'maya'), 'getMessages', { conversationID }).messageList;
    await expect.poll(() => JSON.stringify(written())).toContain('Seven is fine with Tom');
    await maya.context().setOffline(false);
    await sees(leo, 'Shall we cancel?');
    await sees(maya, 'Seven is fine with Tom');
    const order = (phone: Page) =>
      phone.getByText(/^(Shall we cancel|Seven is fine with Tom)/).filter({ visible: true });
    const talk = ['Seven is fine with Tom', 'Shall we cancel?'];
    await expect.poll(() => order(maya).allInnerTexts()).toEqual(talk);
    expect(await order(leo).allInnerTexts()).toEqual(talk);
  },
);

journey(
  'sixty messages written while the phone was offline are all there, once and in order',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await openChat(maya, 'Leo Tanaka');
    await maya.context().setOffline(true);

    await openChat(leo, 'Maya Lindqvist');
    const texts = Array.from({ length: 60 }, (_, index) => `Photo ${index + 1} of 60`);
    await write(leo, ...texts);
    await sees(leo, 'Photo 60 of 60');
    await maya.context().setOffline(false);
    await sees(maya, 'Photo 60 of 60', 30_000);

    // The list holds only what is near the screen: read it page by page.
    const places = new Map<string, number>();
    await maya.mouse.move(195, 400);
    for (let page = 0; page < 30 && places.size < 60; page += 1) {
      const seen = await maya
        .getByText(/^Photo \d+ of 60$/)
        .filter({ visible: true })
        .evaluateAll((rows) =>
          rows.map((row) => [row.textContent ?? '', row.getBoundingClientRect().top] as const),
        );
      const inOrder = seen.toSorted(([, a], [, b]) => a - b).map(([text]) => text);
      const first = texts.indexOf(inOrder[0] ?? '');
      expect(inOrder).toEqual(texts.slice(first, first + inOrder.length));
      for (const text of inOrder) places.set(text, 1);
      await maya.mouse.wheel(0, -500);
      await maya.waitForTimeout(120);
    }
    expect(places.size).toBe(60);
  },
);

journey(
  'a stranger is met by their card, and kept from words once they are none of the friends',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    // The second tap must not close what the first one opened, on a slow phone either.
    const processor = await maya.context().newCDPSession(maya);
    await processor.send('Emulation.setCPUThrottlingRate', { rate: 20 });
    await button(maya, 'New chat').dblclick();
    await processor.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const search = maya.getByPlaceholder('Vorna ID or e-mail address');
    await search.fill('grace_park');
    await search.press('Enter');
    await rowOf(maya, 'Grace Park').click();
    const add = () => maya.getByRole('dialog').getByRole('button', { name: 'Add Friend' }).click();
    // She has asked already, which makes them friends at once.
    await add();
    await write(maya, 'Hello, Grace!');
    const grace = await world.phone('grace');
    await signInByEmail(grace, 'grace');
    await openChat(grace, 'Maya Lindqvist');
    await sees(grace, 'Hello, Grace!');

    const { accounts, im } = world.services.context;
    const [me = '', her = ''] = ['maya_lind', 'grace_park'].map(
      (id) => accounts.byVornaId(id)?.imUserId,
    );
    im.as(her, 'deleteFriends', { userIDList: [me], type: TYPES.SNS_DELETE_TYPE_BOTH });
    await write(maya, 'Hello?');
    await sees(maya, 'You are not friends yet. Messages cannot be sent.');
    await button(maya, 'More').click();
    await button(maya, 'Album').waitFor();
    expect(await button(maya, 'Call').count()).toBe(0);
    await button(maya, 'Add Friend').click();
    await add();
    await maya.getByRole('dialog').first().waitFor({ state: 'detached' });
    await button(maya, 'Call').waitFor();

    // From now on Grace stands in Maya's list alone.
    im.as(her, 'deleteFriends', { userIDList: [me], type: TYPES.SNS_DELETE_TYPE_SINGLE });
    await write(maya, 'Still there?');
    await button(maya, 'Add Friend').click();
    await add();
    await write(maya, 'There you are');
    await sees(grace, 'There you are');
  },
);

journey('a new group is made and opens for everybody in it', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await button(maya, 'New chat').click();
  await button(maya, 'New Group').click();
  await maya.getByRole('checkbox', { name: 'Leo Tanaka' }).click();
  await maya.getByRole('checkbox', { name: 'Tom Becker' }).click();
  // A double tap must not create the group already.
  await button(maya, 'Next').dblclick();
  await maya.getByRole('textbox', { name: 'Enter group Name' }).fill('Boat people');
  await maya.getByRole('textbox', { name: 'Enter group ID' }).fill('boats');
  await button(maya, 'Create').click();
  await maya.getByRole('heading', { name: 'Boat people' }).waitFor();
  await write(maya, 'Who has the keys?');
  await openChat(leo, 'Boat people');
  await sees(leo, 'Who has the keys?');

  await goBack(maya);
  await button(maya, 'New chat').click();
  await button(maya, 'New Group').click();
  await maya.getByRole('checkbox', { name: 'Tom Becker' }).click();
  await button(maya, 'Next').click();
  const id = maya.getByRole('textbox', { name: 'Enter group ID' });
  expect(await id.inputValue()).toBe('');
  await id.fill('boats');
  await button(maya, 'Create').click();
  await button(maya, 'OK').click();
  await id.fill('more-boats');
  await button(maya, 'Create').click();
  await maya.getByRole('heading', { name: 'Maya Lindqvist, Tom Becker' }).waitFor();
});

/** With a finger: what has come under it when it leaves must not be pressed. */
async function hold(phone: Page, name: string): Promise<void> {
  const row = rowOf(phone, name);
  await row.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await row.boundingBox()) ?? expect.unreachable();
  const fingers = await phone.context().newCDPSession(phone);
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await button(phone, 'Delete').waitFor();
  await phone.waitForTimeout(200);
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

journey('pin, mute, unread and delete survive a restart', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  const act = async (name: string, action: string) => {
    await hold(maya, name);
    await button(maya, action).click();
    await seesNot(maya, 'Delete');
  };
  await hold(maya, 'Tom Becker');
  await maya.getByRole('tab', { name: /^Messages/ }).click();
  await seesNot(maya, 'Delete');
  await act('Tom Becker', 'Pin');
  await act('Tom Becker', 'Mute');
  await act('Tom Becker', 'Unread');
  await hold(maya, 'Amara Okafor');
  await button(maya, 'Delete').click();
  // It takes with it what was said: a slip of the thumb must not be enough.
  await maya.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await seesNot(maya, 'Amara Okafor');

  await maya.reload();
  await isAtTheTabs(maya);
  await sees(maya, 'Tom Becker');
  await seesNot(maya, 'Amara Okafor');
  expect(await rowOf(maya, 'Tom Becker').innerText()).toMatch(/^1\b/);
  await rowOf(maya, 'Tom Becker').click({ delay: 700 });
  await Promise.all(['Unpin', 'Notify', 'Read'].map((action) => button(maya, action).waitFor()));
});
