import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import { button, goBack, idOf, isAtTheTabs, openChat, sees, signIn, write } from './steps';
import { journey } from './world';

/** The numbered lines on the screen, from top to bottom, each with its place. */
const linesOf = (phone: Page) =>
  phone
    .getByText(/^Line \d+$/)
    .filter({ visible: true })
    .evaluateAll((lines) =>
      lines
        .map((line) => ({
          at: Number(line.textContent?.slice(5)),
          top: line.getBoundingClientRect().top,
        }))
        .filter(({ top }) => top > 60 && top < 780)
        .sort((a, b) => a.top - b.top),
    );

async function scroll(phone: Page, by: number): Promise<void> {
  await phone.mouse.move(195, 400);
  for (let left = Math.abs(by); left > 0; left -= 120) {
    await phone.mouse.wheel(0, Math.sign(by) * 120);
    await phone.waitForTimeout(16);
  }
}

journey(
  'a long chat stands still under the eyes, and has every message once',
  async ({ world }) => {
    const { im } = world.services.context;
    const [maya, wen] = [idOf(world, 'maya'), idOf(world, 'wen')];
    const lineAt = (index: number) => `Line ${index + 1}`;
    im.writeLongTalk({ between: [maya, wen], count: 300, lineAt });
    const phone = await world.phone('maya');
    await signIn(phone, 'Maya');
    await openChat(phone, '陈文静');
    await sees(phone, 'Line 300');

    await scroll(phone, -1200);
    await phone.waitForTimeout(600);
    const before = await linesOf(phone);
    for (let at = 0; at < 4; at += 1) {
      im.sendText(wen, maya, `While you read ${at}`);
      await phone.waitForTimeout(120);
    }
    await phone.waitForTimeout(400);
    const after = await linesOf(phone);
    expect(after.map(({ at }) => at)).toEqual(before.map(({ at }) => at));
    for (const [index, { top }] of after.entries()) {
      expect(Math.abs(top - (before[index]?.top ?? 0))).toBeLessThan(1);
    }

    const seen = new Map<number, number>();
    for (let turn = 0; turn < 300 && !seen.has(1); turn += 1) {
      const lines = await linesOf(phone);
      const numbers = lines.map(({ at }) => at);
      expect(numbers).toEqual(numbers.map((_, index) => (numbers[0] ?? 0) + index));
      for (const number of numbers) seen.set(number, 1);
      await scroll(phone, -480);
      await phone.waitForTimeout(60);
    }
    await sees(phone, 'Beginning of chat history');
    const missing = Array.from({ length: before[0]?.at ?? 0 }, (_, at) => at + 1);
    expect(missing.filter((number) => !seen.has(number))).toEqual([]);

    await button(phone, /To the newest message/).click();
    await sees(phone, 'While you read 3');
    await expect.poll(() => button(phone, /To the newest message/).count()).toBe(0);
    // Rows as high as all the others are followed too.
    for (let at = 0; at < 5; at += 1) im.sendText(wen, maya, `And on ${at}`);
    await sees(phone, 'And on 4');

    // The menu of a message goes on pointing at it.
    const held = phone.getByText('And on 4').filter({ visible: true });
    await held.click({ delay: 700 });
    await sees(phone, 'Quote');
    const place = await held.boundingBox();
    im.sendText(wen, maya, 'One more');
    await phone.waitForTimeout(400);
    expect(await held.boundingBox()).toEqual(place);
    await phone.keyboard.press('Escape');
    await sees(phone, 'One more');
  },
);

journey('a tap on a quote of a far message brings it to the middle', async ({ world }) => {
  const { im } = world.services.context;
  const [maya, wen] = [idOf(world, 'maya'), idOf(world, 'wen')];
  im.writeLongTalk({ between: [maya, wen], count: 600, lineAt: (at) => `Line ${at + 1}` });
  const conversationID = `C2C${wen}`;
  const oldest = im.as(maya, 'getMessages', { conversationID, before: 60 }).messageList.at(-1);
  const messageReply = {
    version: 1,
    messageID: oldest?.ID,
    messageAbstract: 'What we said then',
    messageSender: '陈文静',
    messageType: 1,
    messageTime: oldest?.time,
    messageSequence: oldest?.sequence,
  };
  im.write(
    wen,
    { user: maya },
    {
      type: TYPES.MSG_TEXT,
      payload: { text: 'Remember?' },
      cloudCustomData: JSON.stringify({ messageReply }),
    },
  );
  const phone = await world.phone('maya');
  await signIn(phone, 'Maya');
  await openChat(phone, '陈文静');
  const text = oldest?.type === TYPES.MSG_TEXT ? oldest.payload.text : '';
  // A quote says what the message says, whatever its sender has made of it.
  await phone.getByText(text, { exact: true }).click();
  const quoted = phone.getByText(text, { exact: true }).filter({ visible: true }).first();
  const middle = async () => {
    const box = await quoted.boundingBox();
    return box ? box.y + box.height / 2 : 0;
  };
  // The middle of the messages, between header and field.
  await expect.poll(async () => Math.abs((await middle()) - 420)).toBeLessThan(60);
});

journey(
  'a refused text stays in its place over a restart, is sent again once and seen by nobody else',
  async ({ world }) => {
    const { im } = world.services.context;
    const [maya, leo] = [idOf(world, 'maya'), idOf(world, 'leo')];
    const [phone, other] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(phone, 'Maya'), signIn(other, 'Leo')]);
    await openChat(phone, 'Leo Tanaka');
    im.as(leo, 'deleteFriends', { userIDList: [maya], type: TYPES.SNS_DELETE_TYPE_BOTH });
    await write(phone, 'Wait for me at the pier');
    const failed = button(phone, 'Retry sending');
    await failed.waitFor();
    // Within one second nobody could say which came first.
    await phone.waitForTimeout(1100);
    im.sendText(leo, maya, 'Where are you?');
    await sees(phone, 'Where are you?');

    await phone.reload();
    await isAtTheTabs(phone);
    await openChat(phone, 'Leo Tanaka');
    await failed.waitFor();
    const top = async (text: string) =>
      (await phone.getByText(text).filter({ visible: true }).first().boundingBox())?.y ?? NaN;
    expect(await top('Wait for me at the pier')).toBeLessThan(await top('Where are you?'));

    await goBack(phone);
    await phone.getByRole('tab', { name: 'Me', exact: true }).click();
    await button(phone, 'Settings').click();
    await button(phone, 'Log out').click();
    await phone.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();
    await signIn(phone, '李浩然');
    await openChat(phone, 'Leo Tanaka');
    await sees(phone, 'Send me a photo when it is on the lamp');
    expect(await phone.getByText('Wait for me at the pier').count()).toBe(0);
    await goBack(phone);
    await phone.getByRole('tab', { name: 'Me', exact: true }).click();
    await button(phone, 'Settings').click();
    await button(phone, 'Log out').click();
    await phone.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();

    im.people.requestFriend(leo, maya);
    im.people.requestFriend(maya, leo);
    await signIn(phone, 'Maya');
    await openChat(phone, 'Leo Tanaka');
    await failed.click();
    await button(phone, 'Resend').click();
    await openChat(other, 'Maya Lindqvist');
    await sees(other, 'Wait for me at the pier');
    await expect.poll(() => failed.count()).toBe(0);
    expect(await other.getByText('Wait for me at the pier').filter({ visible: true }).count()).toBe(
      1,
    );
  },
);
