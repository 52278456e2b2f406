import { expect, test } from 'vitest';
import type { GroupMember } from '@/platform/im/models/groups';
import { groupMemberOptions } from './groupMemberOptions';

const member = (userID: string, nick: string, nameCard = '') =>
  ({ userID, nick, nameCard, avatar: '' }) as GroupMember;

test('the others stand there once, in the order of their names, whichever name they have', () => {
  const members = [
    member('me', 'Maya'),
    member('1', '张一凡'),
    member('2', ' ', 'Coach'),
    member('3', '陈文静', 'Amy'),
    member('1', '张一凡'),
    member('anna', ''),
  ];
  const names = groupMemberOptions(members, 'me').map(({ displayName }) => displayName);
  expect(names.filter((name) => /[a-z]/i.test(name))).toEqual(['anna', 'Coach']);
  expect(names.filter((name) => !/[a-z]/i.test(name))).toEqual(['陈文静', '张一凡']);
});
