import { expect, test } from 'vitest';
import type { Group, GroupMember } from '@/platform/im/models/groups';
import { canManage, rightsIn } from './groupPermissions';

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

test.each([
  ['Member', 'Private', 'DisableInvite', 'canRename canInvite'],
  ['Member', 'Public', 'NeedPermission', 'canInvite'],
  ['Member', 'Public', 'DisableInvite', ''],
  ['Admin', 'Public', 'DisableInvite', 'canRename canChangeJoining canChangeInviting canInvite'],
  ['Owner', 'Private', 'FreeAccess', 'canRename canChangeInviting canHandOver canInvite'],
  [
    'Owner',
    'Community',
    'FreeAccess',
    'canRename canChangeJoining canChangeInviting canChooseAdmins canHandOver canInvite',
  ],
  ['Owner', 'AVChatRoom', 'FreeAccess', 'canRename'],
] as const)('%s of a %s group with %s may: %s', (role, type, inviteOption, rights) => {
  const all = rightsIn({ type, inviteOption, selfInfo: member(role) } as Group);
  const given = Object.entries(all).filter(([name, isGiven]) => isGiven && name.startsWith('can'));
  expect(given.map(([name]) => name).join(' ')).toBe(rights);
});
