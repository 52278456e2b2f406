import { button, openChat, rowOf, sees, signIn, signInByEmail, write } from './steps';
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
    const { accounts, im } = world.services.context;
    const tom = accounts.byEmail('tom@vorna.local')?.imUserId ?? '';
    const value = JSON.stringify({ v: 1, whoCanMessage: 'off', whoCanInviteToGroup: 'everyone' });
    im.people.updateProfile(tom, {
      profileCustomField: [{ key: 'Tag_Profile_Custom_Privacy', value }],
    });
    const maya = await world.phone('maya');
    await signIn(maya, 'Maya');
    await openChat(maya, 'Tom Becker');
    await write(maya, 'Are you there?');
    await sees(maya, 'This user is not accepting messages.');
  },
);
