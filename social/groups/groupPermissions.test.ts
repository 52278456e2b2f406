import { expect, test } from 'vitest';
import type { GroupMember } from '@/platform/im/models';
import { canManage } from './groupPermissions';

const member = (role: GroupMember['role'], userID: string = role) =>
  ({ userID, role }) as GroupMember;

test.each([
  ['Owner', 'Admin', true],
  ['Owner', 'Member', true],
  ['Admin', 'Owner', false],
  ['Admin', 'Admin', false],
  ['Admin', 'Member', true],
  ['Member', 'Member', false],
] as const)('%s looks after %s: %s', (mine, theirs, isAllowed) => {
  expect(canManage(member(mine, 'me'), member(theirs))).toBe(isAllowed);
  expect(canManage(member(mine, 'me'), member(mine, 'me'))).toBe(false);
});
