import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { samplePdf } from '@/tests/documents/samples';
import { button, goBack, openChat, sees, seesNot, shot, signIn, signOut, write } from './steps';
import { journey } from './world';

const boat = new URL('../../local/seed/media/boat.jpg', import.meta.url);

const field = (phone: Page) => phone.getByRole('textbox', { name: 'Ask how Vorna works' });
const answered = (phone: Page) => button(phone, 'Regenerate').waitFor();

async function ask(phone: Page, question: string): Promise<void> {
  await field(phone).fill(question);
  await field(phone).press('Enter');
}

async function attach(
  phone: Page,
  where: string,
  file: { name: string; mimeType: string; buffer: Buffer },
) {
  await button(phone, 'Add attachment').click();
  const chooser = phone.waitForEvent('filechooser');
  await phone.getByRole('dialog').getByRole('button', { name: where }).click();
  await (await chooser).setFiles(file);
  await phone.getByRole('dialog').waitFor({ state: 'detached' });
}

journey(
  'somebody asks, stops, asks on and puts a question differently, with files too',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, 'Leo Tanaka');
    await write(maya, '@AI how do I send a red packet?');
    expect(await field(maya).inputValue()).toBe('how do I send a red packet?');
    // Else the whole answer would be there before a busy machine can press the button.
    const network = await maya.context().newCDPSession(maya);
    const receive = (bytesPerSecond: number) =>
      network.send('Network.emulateNetworkConditions', {
        ...{ offline: false, latency: 0, uploadThroughput: -1 },
        downloadThroughput: bytesPerSecond,
      });
    await receive(1500);
    await button(maya, 'Send').click();
    // A press at once would be the second half of a double tap on Send.
    await sees(maya, /Pick a token/);
    await button(maya, 'Stop').click();
    await receive(-1);
    await answered(maya);
    await seesNot(maya, /comes back to you/);

    await ask(maya, 'what is gas?');
    await answered(maya);
    await sees(maya, /the sender has covered it\.$/);
    await ask(maya, 'thanks');
    await answered(maya);
    await sees(maya, /You’re welcome/);

    // In the middle: what followed goes.
    await button(maya, 'Edit question').click();
    const changed = maya.getByRole('textbox', { name: 'Edit question' });
    await changed.fill('how do I add a friend?');
    await maya.route('**/edit', (call) => call.abort(), { times: 1 });
    await button(maya, 'Update').click();
    await sees(maya, /^No connection/);
    expect(await changed.inputValue()).toBe('how do I add a friend?');
    await button(maya, 'Update').click();
    await sees(maya, /Contacts → New Contacts/);
    await answered(maya);
    await seesNot(maya, 'what is gas?');

    await attach(maya, 'Photo library', {
      ...{ name: 'boat.jpg', mimeType: 'image/jpeg', buffer: readFileSync(boat) },
    });
    const pdf = Buffer.from(samplePdf('Ferry at nine'));
    await attach(maya, 'File', { name: 'trip.pdf', mimeType: 'application/pdf', buffer: pdf });
    await button(maya, 'Send').click();
    await sees(maya, /Ferry at nine/);
    await answered(maya);
    await shot(maya, 'assistant files');
    await button(maya, 'trip.pdf').click();
    await maya.getByRole('heading', { name: 'trip.pdf' }).waitFor();
    await button(maya, 'Close').click();

    await ask(maya, 'how much is my wallet worth?');
    await answered(maya);
    await maya.getByRole('link', { name: 'Me → My Wallet' }).click();
    await maya.getByRole('heading', { name: 'My Wallet' }).filter({ visible: true }).waitFor();
  },
);

journey(
  'chats are found, opened, shared and deleted, by nobody but their own',
  async ({ world }) => {
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await button(maya, 'Vorna AI').click();
    await ask(maya, 'what is gas?');
    await answered(maya);
    await ask(maya, 'how do I add a friend?');
    await sees(maya, /scan their QR code/);
    await answered(maya);

    await button(maya, 'Share').click();
    await maya.getByRole('checkbox').first().click();
    await button(maya, 'Create link').click();
    await sees(maya, 'Share link copied');
    const link = await maya.evaluate(() => navigator.clipboard.readText());
    const page = await (await fetch(link)).text();
    expect(page).toContain('what is gas?');
    expect(page).toContain('how do I add a friend?');

    await button(maya, 'History').click();
    await button(maya, 'Start new chat').click();
    await sees(maya, 'Hi, I’m Vorna AI');
    await button(maya, 'History').click();
    await maya.getByPlaceholder('Search chats').fill('QR code');
    await button(maya, /^.?what is gas\?/).click();
    await sees(maya, /scan their QR code/);

    // The next one on the same phone has an assistant of their own.
    await goBack(maya);
    await signOut(maya);
    await signIn(maya, 'Leo');
    await button(maya, 'Vorna AI').click();
    await sees(maya, 'Hi, I’m Vorna AI');
    await button(maya, 'History').click();
    await seesNot(maya, 'what is gas?');
    await goBack(maya);
    await goBack(maya);
    await signOut(maya);

    await signIn(maya, 'Maya');
    await button(maya, 'Vorna AI').click();
    await button(maya, 'History').click();
    await sees(maya, 'what is gas?');
    await button(maya, 'More').click();
    await button(maya, 'Delete').click();
    await maya.getByRole('alert').getByRole('button', { name: 'Delete' }).click();
    await seesNot(maya, 'what is gas?');
  },
);
