import { expect, test } from 'vitest';
import type { Group, GroupMember } from '@/platform/im/models/groups';
import { canManageMember, myGroupPermissions } from './groupPermissions';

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
  expect(canManageMember(member(mine, 'me'), member(theirs))).toBe(isAllowed);
  expect(canManageMember(member(mine, 'me'), member(mine, 'me'))).toBe(false);
});

test.each([
  ['Member', 'Private', 'DisableInvite', 'canIUpdateBasicProfile canInviteToGroup'],
  ['Member', 'Public', 'NeedPermission', 'canInviteToGroup'],
  ['Member', 'Public', 'DisableInvite', ''],
  [
    'Admin',
    'Public',
    'DisableInvite',
    'canIUpdateBasicProfile canIUpdateJoinOptions canIUpdateInviteOptions canInviteToGroup',
  ],
  [
    'Owner',
    'Private',
    'FreeAccess',
    'canIUpdateBasicProfile canIUpdateInviteOptions canITransferOwner canInviteToGroup',
  ],
  [
    'Owner',
    'Community',
    'FreeAccess',
    'canIUpdateBasicProfile canIUpdateJoinOptions canIUpdateInviteOptions canISetAdmin canITransferOwner canInviteToGroup',
  ],
  ['Owner', 'AVChatRoom', 'FreeAccess', 'canIUpdateBasicProfile'],
] as const)('%s of a %s group with %s may: %s', (role, type, inviteOption, rights) => {
  const all = myGroupPermissions({ type, inviteOption, selfInfo: member(role) } as Group);
  const given = Object.entries(all).filter(([name, isGiven]) => isGiven && name.startsWith('can'));
  expect(given.map(([name]) => name).join(' ')).toBe(rights);
});
