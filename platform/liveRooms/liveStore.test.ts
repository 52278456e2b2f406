/*
 * These cases pin down how a live store keeps a state for each room: payloads go in through
 * `receive`, pass through the field readers, and come out through the view that `of` returns. Two
 * tests drive a store with one list field and one number field; the table at the end calls `read`
 * of single fields, without a store.
 */
import { expect, it, vi } from 'vitest';
import {
  codeField,
  flagField,
  listField,
  numberField,
  numberMapField,
  recordField,
} from './fields';
import { createLiveStore } from './liveStore';
import { liveUser } from './records';

const maya = { userID: 'm1', userName: 'Maya', nickname: '', avatarURL: '' };
const createAudience = () => createLiveStore({ people: listField(liveUser), count: numberField() });

it('knows of each room what it was told, until somebody is in another one', () => {
  const audience = createAudience();
  const tea = audience.of('tea');
  // The list keeps `maya` and drops 'nobody', which is no user, and `other` is ignored because the
  // store has no field of that name.
  audience.receive('tea', { count: 4, people: [maya, 'nobody'], other: 1 });
  // This text holds just the count, so the people from the payload before it stay.
  audience.receive('tea', '{"count": 5}');
  expect(tea.get()).toEqual({ count: 5, people: [maya] });
  expect(audience.of('milk').get().count).toBe(0);
  audience.forgetRoomsBut('tea');
  expect(tea.get().count).toBe(5);
  // `tea` was taken before the reset and still reads the right state, because a forgotten room is
  // reset in place.
  audience.forgetRoomsBut('milk');
  expect(tea.get()).toEqual({ count: 0, people: [] });
});

it('tells only of real changes', () => {
  const audience = createAudience();
  const hear = vi.fn();
  audience.of('tea').subscribe(hear);
  audience.receive('tea', { count: 4 });
  // The same count again is no news, the text without JSON yields no fields, and 'milk' has
  // listeners of its own, so one call remains.
  audience.receive('tea', { count: 4 });
  audience.receive('tea', 'no JSON');
  audience.receive('milk', { count: 4 });
  expect(hear).toHaveBeenCalledTimes(1);
});

it.each([
  ['a list as its text', listField(liveUser), JSON.stringify([maya]), [maya]],
  ['a list that is none', listField(liveUser), '{', []],
  ['a record that is none', recordField(liveUser), null, null],
  ['a number as text', numberField(), '37', 37],
  ['a number that is none', numberField(1), 'abc', 1],
  ['zero', numberField(1), 0, 0],
  ['numbers by name', numberMapField(), '{"m1": 120, "m2": "x"}', { m1: 120 }],
  [
    'numbers in pairs',
    numberMapField(),
    [
      ['m1', 3],
      ['m2', 'x'],
      [7, 1],
    ],
    { m1: 3 },
  ],
  ['a code', codeField(['OFF', 'ON'], undefined), '1', 'ON'],
  ['a name', codeField(['OFF', 'ON'], undefined), 'ON', 'ON'],
  ['an unknown code, which changes nothing', codeField(['OFF', 'ON'], undefined), 7, undefined],
  ['no code, which is not the first one', codeField(['OFF', 'ON'], undefined), null, undefined],
  ['a flag', flagField(false), 1, true],
] as const)('reads %s', (_case, field, value, expected) => {
  // `undefined` means that the store leaves the field as it was, while a fallback such as 1 or []
  // would replace the value.
  expect(field.read(value)).toEqual(expected);
});
