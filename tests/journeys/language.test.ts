import { expect } from 'vitest';
import { button, goBack, loginPage, openChat, sees, signIn } from './steps';
import { journey } from './world';

journey('a chosen language speaks everywhere at once, and stays', async ({ world }) => {
  const phone = await world.phone('maya');
  const heard: (string | undefined)[] = [];
  phone.on('request', (request) => heard.push(request.headers()['x-app-language']));
  await signIn(phone, 'Maya');
  await openChat(phone, 'Leo Tanaka');
  await goBack(phone);
  await phone.getByRole('tab', { name: 'Me', exact: true }).click();
  await button(phone, 'Settings').click();
  await button(phone, /^General/).click();
  const choose = async (name: string) => {
    await button(phone, /^Language/).click();
    await phone.getByRole('radio', { name }).click();
  };
  // The present language can be chosen, too: the phone's own doesn't count any more.
  await choose('English');
  const stored = () => phone.evaluate(() => localStorage.getItem('vorna_app_language_v1'));
  await expect.poll(stored).toBe('en');
  await choose('Chinese');
  await sees(phone, '外观');

  await button(phone, '返回').click();
  await button(phone, '返回').click();
  await phone.getByRole('tab', { name: '信息' }).click();
  await button(phone, '发起会话').waitFor();
  expect(await phone.getByText(/^(Messages|Settings|Search|Yesterday|Me)$/).count()).toBe(0);
  await button(phone, '发起会话').click();
  await phone.getByPlaceholder('Vorna ID 或邮箱').waitFor();

  heard.length = 0;
  await phone.reload();
  await button(phone, '发起会话').waitFor();
  expect(new Set(heard.filter(Boolean))).toEqual(new Set(['zh']));

  await phone.getByRole('tab', { name: '我', exact: true }).click();
  await button(phone, '设置').click();
  await button(phone, '退出登录').click();
  await phone.getByRole('dialog').getByRole('button', { name: '退出登录' }).click();
  await loginPage(phone).getByRole('button', { name: 'Maya', exact: true }).waitFor();
});
