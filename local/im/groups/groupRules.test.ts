/*
 * Checks the group rules as pure functions: tables of cases go through the functions that decide
 * on changing, inviting, ranking and recalling, with no service started. The expected result
 * stands in the row, and the row's values also fill the test title.
 */
import { describe, expect, it } from 'vitest';
import type { GroupRole, GroupType, GroupInviteOption } from '@/platform/im/constants';
import {
  invitation,
  mayChange,
  mayRecall,
  outranks,
  type Entrance,
  type GroupAspect,
} from './groupRules';

// The role alone settles little: a plain member may edit the profile of a Private group but not of
// a Public one, and even an owner can't set the joinOption of a Private group.
it.each<[GroupAspect, GroupType, GroupRole, boolean]>([
  ['profile', 'Private', 'Member', true],
  ['profile', 'Public', 'Member', false],
  ['profile', 'Public', 'Admin', true],
  ['joinOption', 'Private', 'Owner', false],
  ['joinOption', 'Public', 'Admin', true],
  ['joinOption', 'ChatRoom', 'Owner', false],
  ['inviteOption', 'Private', 'Member', false],
  ['inviteOption', 'Private', 'Owner', true],
  ['inviteOption', 'AVChatRoom', 'Owner', false],
  ['admins', 'Public', 'Admin', false],
  ['admins', 'Public', 'Owner', true],
  ['admins', 'Private', 'Owner', false],
  ['owner', 'Private', 'Owner', true],
  ['owner', 'AVChatRoom', 'Owner', false],
])('the %s of a %s group is open to its %s: %s', (aspect, type, role, expected) => {
  expect(mayChange(aspect, type, role)).toBe(expected);
});

// The type can overrule the option: a Private group stays open under 'DisableInvite', and an
// AVChatRoom is closed even to its owner under 'FreeAccess'.
it.each<[GroupType, GroupInviteOption, GroupRole, Entrance]>([
  ['Private', 'DisableInvite', 'Member', 'open'],
  ['Public', 'FreeAccess', 'Member', 'open'],
  ['Public', 'NeedPermission', 'Member', 'ask'],
  ['Public', 'DisableInvite', 'Member', 'closed'],
  ['Public', 'DisableInvite', 'Admin', 'open'],
  ['AVChatRoom', 'FreeAccess', 'Owner', 'closed'],
])('into a %s group with %s its %s brings people: %s', (type, option, by, expected) => {
  expect(invitation(type, option, by)).toBe(expected);
});

it('nobody stands above their equals', () => {
  expect([
    outranks('Owner', 'Admin'),
    outranks('Admin', 'Member'),
    outranks('Admin', 'Admin'),
    outranks('Admin', 'Owner'),
    outranks('Member', 'Custom'),
  ]).toEqual([true, true, false, false, false]);
});

describe('recalling', () => {
  const message = { sender: 'anna', time: 1000, type: 'TIMTextElem' };
  // The limit of 300 s is inclusive and works both ways: with a message from 1000, 1300 still
  // passes, 1301 doesn't, and 500 fails because it is 500 s off. An admin has no limit.
  it.each([
    { who: 'the sender after 300 s', by: { user: 'anna' }, now: 1300, verdict: 'yes' },
    { who: 'the sender after 301 s', by: { user: 'anna' }, now: 1301, verdict: 'tooLate' },
    { who: 'the sender, from a clock ahead', by: { user: 'anna' }, now: 500, verdict: 'tooLate' },
    { who: 'the other', by: { user: 'bo' }, now: 1001, verdict: 'notAllowed' },
    { who: 'an admin', by: { user: 'bo', role: 'Admin' as const }, now: 9999, verdict: 'yes' },
    { who: 'a member', by: { user: 'bo', role: 'Member' as const }, now: 9, verdict: 'notAllowed' },
  ])('$who: $verdict', ({ by, now, verdict }) => {
    expect(mayRecall(message, by, now)).toBe(verdict);
  });
  // The type is tested before role and sender, so even an owner can't recall their own tip in the
  // same second.
  it('what happened in a group stays', () => {
    const tip = { ...message, type: 'TIMGroupTipElem' };
    expect(mayRecall(tip, { user: 'anna', role: 'Owner' }, 1000)).toBe('notAllowed');
  });
});
