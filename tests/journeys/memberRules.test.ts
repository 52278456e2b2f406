/*
 * Checks what a group owner's two switches hide from members, and what a removed member gets to
 * read. Wen, who owns the group, and Haoran keep the member search open side by side while cardOf
 * turns a card into three booleans that can be compared. Later Wen removes Noor, and the effect is
 * followed on all three phones.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  button,
  goBack,
  openChat,
  rowOf,
  sees,
  seesNot,
  signIn,
  signInByEmail,
  shot,
} from './steps';
import { journey } from './world';

const GROUP = '读书小组';
const HIDDEN = 'The group owner disabled member profile viewing';
const CLOSED = 'The group owner disabled private chats and friend requests';

/** Opens a member's card, and returns what it shows and offers. */
async function cardOf(phone: Page, name: string) {
  await rowOf(phone, name).click();
  const card = phone.getByRole('dialog');
  // count() doesn't wait, so the card must first show either the ID or the word that hides it.
  // Otherwise a card that is still loading would read as one that offers nothing.
  await card.getByText('Vorna ID').or(card.getByText(HIDDEN)).waitFor();
  const isThere = async (text: string) => (await card.getByText(text, { exact: true }).count()) > 0;
  const seen = {
    profile: !(await isThere(HIDDEN)),
    contact: (await isThere('Private Message')) && !(await isThere(CLOSED)),
    removal: await isThere('Remove from group'),
  };
  await phone.keyboard.press('Escape');
  // The card has to be gone before the next one opens, or the dialog role could match the old one.
  await card.waitFor({ state: 'detached' });
  return seen;
}

journey(
  'closed profiles and contacts mean it for members, and not for friends or the owner',
  async ({ world }) => {
    const [wen, haoran] = await Promise.all([world.phone('wen'), world.phone('haoran')]);
    await Promise.all([signIn(wen, '陈文静'), signIn(haoran, '李浩然')]);
    for (const phone of [wen, haoran]) {
      await openChat(phone, GROUP);
      await button(phone, 'Group details').click();
    }
    await wen.getByRole('switch', { name: 'Allow viewing member profiles' }).click();
    await wen.getByRole('switch', { name: 'Allow member chats and friend requests' }).click();
    // The new rules have to show before cards are opened, since a card read earlier could still
    // follow the old ones.
    await sees(wen, /^Members only see avatars and nicknames/);
    for (const phone of [wen, haoran]) await button(phone, 'Search members').click();

    const nothing = { profile: false, contact: false, removal: false };
    // Haoran sees three cases: a member who is closed to him, a friend, and the owner. None offers
    // removal, which only Wen gets.
    expect(await cardOf(haoran, 'Noor Haddad')).toEqual(nothing);
    expect(await cardOf(haoran, '张一凡')).toEqual({ ...nothing, profile: true, contact: true });
    expect(await cardOf(haoran, '陈文静')).toEqual({ ...nothing, profile: true, contact: true });
    expect(await cardOf(wen, 'Noor Haddad')).toEqual({
      profile: true,
      contact: true,
      removal: true,
    });

    const noor = await world.phone('noor');
    await signInByEmail(noor, 'noor');
    await openChat(noor, GROUP);
    await rowOf(wen, 'Noor Haddad').click();
    await button(wen, 'Remove from group').click();
    await button(wen, 'Remove').click();
    await seesNot(haoran, 'Noor Haddad');
    await goBack(haoran);
    await sees(haoran, '5 members');

    // The removed member reads it once, in the place of the composer.
    await sees(noor, 'You were removed from this group.');
    await noor.getByRole('textbox', { name: 'Send a message' }).waitFor({ state: 'detached' });
    await noor.reload();
    await openChat(noor, GROUP);
    await sees(noor, '我读得慢，查了好多词，但很喜欢');
    // The pattern covers three wordings of the same news. The list must hold exactly one text, so
    // a second notice in other words would fail too.
    const told = noor.getByText(/removed from|kicked out|no longer in/).filter({ visible: true });
    expect(await told.allInnerTexts()).toEqual(['You were removed from this group.']);
    await shot(noor, 'removed');
  },
);
