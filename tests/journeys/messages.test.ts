/*
 * Plays what people do with messages: quoting, recalling, forwarding, opening documents and
 * finding old words again. Messages go through the app where the writing matters, while the long
 * talk is put straight into the server's data. The helpers find a message by its text, so a
 * journey depends on which match is the newest one in view. What one phone sends is checked on the
 * other phone, in another chat or on the server.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { sampleLetter, samplePdf, sampleWorkbook } from '@/tests/documents/samples';
import { button, goBack, idOf, openChat, sees, seesNot, signIn, write } from './steps';
import { journey } from './world';

/**
 * The same text can stand in an older message, in a quote or on a page that isn't in view. Hidden
 * matches are dropped and the last one left is taken.
 */
const newest = (phone: Page, text: string) =>
  phone.getByText(text).filter({ visible: true }).last();

/** Holds a message down and takes one of the things that its menu offers. */
async function choose(phone: Page, text: string, action: string): Promise<void> {
  // The press lasts 700 ms so that it counts as holding the message down and not as a tap.
  await newest(phone, text).click({ delay: 700 });
  await phone.getByRole('menuitem', { name: action }).click();
}

async function sendFile(phone: Page, name: string, content: Uint8Array): Promise<void> {
  const file = button(phone, /^File$/);
  // 'More' is tapped only while the File button is out of sight. A panel that is still open from
  // an earlier file is used as it stands.
  if (!(await file.isVisible())) await button(phone, 'More').click();
  const chooser = phone.waitForEvent('filechooser');
  await file.click();
  await (await chooser).setFiles({ name, mimeType: '', buffer: Buffer.from(content) });
  // Waiting for the name in the chat keeps files that are sent one after another in their order.
  await newest(phone, name).waitFor();
}

journey('a message is answered, taken back and written anew', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await Promise.all([openChat(maya, 'Leo Tanaka'), openChat(leo, 'Maya Lindqvist')]);
  await write(leo, 'Where do we meet?');
  await sees(maya, 'Where do we meet?');
  // The message stays under the finger although something is open below.
  await button(maya, 'More').click();
  await choose(maya, 'Where do we meet?', 'Quote');
  await write(maya, 'At the big pier');
  await sees(leo, 'At the big pier');
  // More than one match means that the words stand in the message itself and once more as the
  // quote above the answer.
  await expect.poll(() => leo.getByText('Where do we meet?').count()).toBeGreaterThan(1);

  await choose(maya, 'At the big pier', 'Recall');
  await sees(leo, 'Maya Lindqvist recalled a message');
  await seesNot(leo, 'At the big pier');
  // Re-edit brings the recalled words back into the field. The poll waits for them, since writing
  // earlier could mix with their return.
  await maya.getByText('Re-edit').filter({ visible: true }).last().click();
  const field = maya.getByRole('textbox', { name: 'Send a message' });
  await expect.poll(() => field.inputValue()).toContain('At the big pier');
  await write(maya, 'At the small pier');
  await sees(leo, 'At the small pier');
});

journey('three messages go on as one history, and on again in another', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await openChat(maya, 'Leo Tanaka');
  await write(maya, 'The list for Saturday');
  await sendFile(maya, 'packing.xlsx', sampleWorkbook([{ name: 'Packing', rows: 3 }]));

  await choose(maya, 'The list for Saturday', 'Select');
  const ticks = maya.getByRole('checkbox').filter({ visible: true });
  // The message whose menu was used counts as the first of the three. The last box adds the
  // workbook that was just sent, and the second box an older message.
  await ticks.last().click();
  await ticks.nth(1).click();
  await button(maya, 'Forward').click();
  await button(maya, 'Multi-select').click();
  for (const name of ['Tom Becker', 'Amara Okafor']) {
    await maya.getByRole('checkbox', { name }).click();
  }
  await button(maya, 'Confirm').click();
  await maya.getByRole('textbox', { name: 'Leave a message' }).fill('For both of you');
  await button(maya, 'Send').click();
  await sees(maya, 'Forwarded');

  await goBack(maya);
  await openChat(maya, 'Tom Becker');
  await sees(maya, 'For both of you');
  // This line belongs to the preview of the forwarded history, which puts the sender before the
  // content. Tapping it opens the history itself.
  await newest(maya, 'Maya Lindqvist: packing.xlsx').click();
  await maya.getByRole('heading', { name: 'Chat History' }).waitFor();
  await sees(maya, 'The list for Saturday');
  await newest(maya, 'packing.xlsx').click();
  await sees(maya, 'Downloaded. Tap to open');
  await goBack(maya);

  // The history and a word about it make another history.
  await choose(maya, 'For both of you', 'Select');
  // `ticks` is a locator and is looked up anew at each use, so here it finds the boxes of Tom's
  // chat.
  await ticks.last().click();
  await button(maya, 'Forward').click();
  await maya.getByText('Amara Okafor').filter({ visible: true }).last().click();
  await button(maya, 'Send').click();
  await sees(maya, 'Forwarded');
  await goBack(maya);
  await openChat(maya, 'Amara Okafor');
  await newest(maya, 'Maya Lindqvist: [Chat History]').click();
  await button(maya, 'Open nested chat history').click();
  await sees(maya, 'The list for Saturday');
  // One step back leads from the inner history to the outer one, where the word that went along
  // with it still has to stand.
  await goBack(maya);
  await sees(maya, 'For both of you');
});

journey(
  'documents open in the app, whole or with a word on what is left out',
  async ({ world }) => {
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await Promise.all([openChat(maya, 'Leo Tanaka'), openChat(leo, 'Maya Lindqvist')]);
    // Twelve sheets are two more than the viewer draws: 'Month 10' is there, and the note speaks
    // of 2 sheets left out.
    const sheets = Array.from({ length: 12 }, (_, at) => ({ name: `Month ${at + 1}`, rows: 20 }));
    await sendFile(maya, 'year.xlsx', sampleWorkbook(sheets));
    await sendFile(maya, 'letter.docx', sampleLetter(['See you at the pier']));
    await sendFile(maya, 'ticket.pdf', samplePdf('Ferry'));
    // With the title line the 900 trips make 901 rows. The last index is 899, which gives the line
    // 'Trip 900,899' that is looked for at the end.
    const rows = Array.from({ length: 900 }, (_, at) => `Trip ${at + 1},${at}`);
    await sendFile(maya, 'trips.csv', Buffer.from(['Trips', ...rows].join('\n')));

    // The document is drawn in a frame within a frame, so a locator has to pass through both.
    const page = leo.frameLocator('iframe[title="Document"]').frameLocator('iframe');
    const here = leo.getByText('Downloaded. Tap to open').filter({ visible: true });
    // The first tap downloads and the second one opens. The number of downloaded files is taken
    // before the first tap, and it has to grow by one before the second, or that tap could come
    // too early.
    const open = async (name: string) => {
      const before = await here.count();
      await newest(leo, name).click();
      await expect.poll(() => here.count()).toBe(before + 1);
      await newest(leo, name).click();
    };
    const close = () => button(leo, 'Close').click();
    await open('year.xlsx');
    await page.getByRole('heading', { name: 'Month 10' }).waitFor();
    await page.getByText('2 more sheets are not shown').waitFor();
    await close();
    await open('letter.docx');
    await page.getByText('See you at the pier').waitFor();
    await close();
    await open('ticket.pdf');
    await page.locator('canvas').waitFor();
    await close();
    await open('trips.csv');
    await page.getByText('This sheet has 901 rows').waitFor();
    // The title stands alone in its row.
    expect(await page.getByText('columns').count()).toBe(0);
    // The last trip has to be reachable as text, so nothing of a long sheet is lost for the
    // reader.
    await page.getByRole('button', { name: 'Show everything as text' }).click();
    await page.getByText('Trip 900,899').waitFor();
  },
);

journey(
  'a word said long ago is found among all chats and from a profile, and its chat opens on it',
  async ({ world }) => {
    const { im } = world.services.context;
    const lineAt = (at: number) => (at === 999 ? 'The keys are in the geranium' : `Line ${at + 1}`);
    const [me, tom] = [idOf(world, 'maya'), idOf(world, 'tom')];
    im.writeLongTalk({ between: [me, tom], count: 21_000, lineAt });
    // The long talk is marked as read first, so that the two messages sent next are the only
    // unread ones.
    im.as(me, 'readConversation', { conversationID: `C2C${tom}` });
    for (const text of ['Are you there?', 'Call me']) im.sendText(tom, me, text);
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    // An exact match keeps this apart from fields such as 'Search all messages'.
    const search = maya.getByPlaceholder('Search', { exact: true });
    await search.fill('geranium');
    await newest(maya, 'The keys are in the').click();
    await sees(maya, 'Line 999');
    // What is new there hasn't been seen by being far below.
    const toNewest = button(maya, 'To the newest message, 2 new');
    await toNewest.waitFor();
    await goBack(maya);
    // Asks the server and not the screen. The count has to stay 2 after the visit to the old line,
    // and falls to 0 once the newest message has been reached.
    const unread = () => im.as(me, 'getConversation', { conversationID: `C2C${tom}` }).unreadCount;
    expect(unread()).toBe(2);
    await newest(maya, 'The keys are in the').click();
    await toNewest.click();
    await sees(maya, 'Call me');
    await expect.poll(unread).toBe(0);
    await goBack(maya);
    // The search is emptied so that the list of chats is back for openChat.
    await search.fill('');
    await openChat(maya, 'Leo Tanaka');
    await goBack(maya);
    await maya.getByRole('tab', { name: 'Contacts' }).click();
    await newest(maya, 'Tom Becker').click();
    await button(maya, 'More').click();
    await newest(maya, 'Search Chat History').click();
    // Capitals find the word that was written in small letters, so case mustn't matter in this
    // search either.
    await maya.getByPlaceholder('Search all messages').fill('GERANIUM');
    await newest(maya, 'The keys are in the').click();
    await maya.getByRole('heading', { name: 'Tom Becker' }).filter({ visible: true }).waitFor();
    await sees(maya, 'The keys are in the geranium');
    await sees(maya, 'Line 999');
  },
);
