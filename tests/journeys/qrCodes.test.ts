import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, idOf, openChat, sees, signIn } from './steps';
import { journey } from './world';

async function scanPicture(phone: Page, picture: string) {
  await phone.getByRole('tab', { name: 'Messages' }).click();
  await button(phone, 'New chat').click();
  await button(phone, 'Scan').click();
  const choosing = phone.waitForEvent('filechooser');
  await button(phone, 'Choose a picture').click();
  await (await choosing).setFiles(picture);
}

journey('a saved QR code names its owner to whoever scans it', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await maya.getByRole('tab', { name: 'Me', exact: true }).click();
  await button(maya, 'QR code').click();
  const saving = maya.waitForEvent('download');
  await button(maya, 'Save to gallery').click();
  const picture = await (await saving).path();
  await sees(maya, 'Saved to gallery');
  expect(readFileSync(picture).toString('latin1', 1, 4)).toBe('PNG');
  await button(maya, 'Back').click();
  await scanPicture(maya, picture);
  await sees(maya, 'This is your own QR code');

  const leo = await world.phone('leo');
  await signIn(leo, 'Leo');
  await scanPicture(leo, picture);
  const card = leo.getByRole('dialog');
  await card.getByRole('button', { name: 'Maya Lindqvist' }).click();
  await button(leo, 'Back').click();
  await card.getByRole('button', { name: 'Send Message' }).waitFor();
  expect(await card.getByText('Common groups').count()).toBe(0);
});

journey('a saved group code leads whoever scans it into the group', async ({ world }) => {
  const [maya, wen] = await Promise.all([world.phone('maya'), world.phone('wen')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(wen, '陈文静')]);
  world.services.context.im.as(idOf(world, 'maya'), 'createGroup', {
    name: 'Night swimmers',
    type: 'Public',
    joinOption: 'FreeAccess',
  });
  await openChat(maya, 'Night swimmers');
  await button(maya, 'Group details').click();
  await button(maya, 'Group QR Code').click();
  const saving = maya.waitForEvent('download');
  await button(maya, 'Save to Album').click();
  await scanPicture(wen, await (await saving).path());
  await sees(wen, 'Night swimmers');
  await button(wen, 'Join').click();
  await sees(wen, 'You are in the group');
  await wen.getByRole('heading', { name: 'Night swimmers' }).filter({ visible: true }).waitFor();
});
