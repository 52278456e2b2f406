import {
  button,
  goBack,
  idOf,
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
  'a muted member and everybody in a disbanded group are told why nothing goes out',
  async ({ world }) => {
    const [maya, jonas] = await Promise.all([world.phone('maya'), world.phone('jonas')]);
    await Promise.all([signIn(maya, 'Maya'), signInByEmail(jonas, 'jonas')]);
    await openChat(jonas, 'Saturday hikers 🥾');
    await write(jonas, 'Am I late?');
    await sees(jonas, 'You are muted and cannot send messages');
    await button(jonas, 'OK').click();

    await openChat(maya, 'Saturday hikers 🥾');
    await button(maya, 'Group details').click();
    await button(maya, 'Disband group').click();
    await maya.getByRole('dialog').getByText('Disband group').click();
    await sees(maya, 'Group disbanded');
    await rowOf(maya, 'Saturday hikers 🥾').waitFor({ state: 'detached' });
    await sees(jonas, 'This group has been dissolved.');
  },
);

journey(
  'a friend who takes no messages is not written to, and the sender hears it',
  async ({ world }) => {
    const { im } = world.services.context;
    const value = JSON.stringify({
      v: 1,
      whoCanMessage: 'off',
      whoCanAddFriend: 'everyone',
      whoCanInviteToGroup: 'everyone',
    });
    im.people.updateProfile(idOf(world, 'tom'), {
      profileCustomField: [{ key: 'Tag_Profile_Custom_Privacy', value }],
    });
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, 'Tom Becker');
    await write(maya, 'Are you there?');
    await sees(maya, 'This user is not accepting messages.');
  },
);

journey('what closed a chat is forgotten as soon as it is no longer so', async ({ world }) => {
  const { im } = world.services.context;
  const [maya, leo] = [idOf(world, 'maya'), idOf(world, 'leo')];
  const group = im.groups.find(maya, 'Saturday hikers')[0]?.groupID ?? '';
  const phone = await world.phone('leo');
  await signIn(phone, 'Leo');

  await openChat(phone, 'Saturday hikers 🥾');
  im.groups.remove(maya, group, [leo]);
  await sees(phone, /^You were removed from this group/);
  im.groups.add(maya, group, [leo]);
  await seesNot(phone, /^You were removed from this group/);
  await button(phone, 'Group details').click();
  await sees(phone, 'Search members');
  await goBack(phone);
  await goBack(phone);

  await openChat(phone, 'Maya Lindqvist');
  im.people.unfriend(maya, [leo], true);
  await sees(phone, /^You are not friends yet/);
  im.people.requestFriend(leo, maya);
  im.people.requestFriend(maya, leo);
  await seesNot(phone, /^You are not friends yet/);
  await write(phone, 'Friends again!');
  await sees(phone, 'Friends again!');
});
