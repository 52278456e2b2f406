/*
 * Runs friendships through a test service and looks at what a phone is sent. All tests share one
 * service, so each starts with two new accounts. A phone records its events after login, and since
 * these arrive later than the call that causes them, expectations on them poll the latest event
 * until it fits.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import { startTestService, textTo, type TestService } from '@/local/im/testService';

let service: TestService;
let anna: string;
let bo: string;

beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service.end());
beforeEach(() => {
  [anna, bo] = [service.person('Anna'), service.person('Bo')];
});

it('new names show at once in the list of conversations', async () => {
  service.im.sendText(bo, anna, 'hello');
  const phone = await service.line(anna, 'phone');
  await phone.login;
  // The remark goes before the nick, so the steps below can tell which of the two the row carries.
  // Before the first event this is undefined, and the poll goes on.
  const shown = () => {
    const row = phone.events('conversations').at(-1)?.changed[0];
    return row && (row.remark || row.userProfile?.nick);
  };
  service.im.as(bo, 'updateMyProfile', { nick: 'Robert' });
  await expect.poll(shown).toBe('Robert');
  service.im.people.requestFriend(anna, bo, { remark: 'Brother' });
  await expect.poll(shown).toBe('Brother');
  service.im.as(anna, 'updateFriend', { userID: bo, remark: 'Bobby' });
  await expect.poll(shown).toBe('Bobby');
  const type = TYPES.SNS_DELETE_TYPE_BOTH;
  service.im.as(anna, 'deleteFriends', { userIDList: [bo], type });
  await expect.poll(shown).toBe('Robert');
});

it('the row of a group has the new name of whoever wrote last', async () => {
  const { groupID } = service.im.as(bo, 'createGroup', {
    name: 'Trip',
    type: TYPES.GRP_WORK,
    memberList: [{ userID: anna }],
  });
  service.im.as(bo, 'sendMessage', { ...textTo(groupID, 'hello'), conversationType: 'GROUP' });
  const phone = await service.line(anna, 'phone');
  await phone.login;
  service.im.as(bo, 'updateMyProfile', { nick: 'Robert' });
  const named = () => phone.events('conversations').at(-1)?.changed[0]?.lastMessage?.nick;
  await expect.poll(named).toBe('Robert');
});

it('friends who all change their names at once are read as one list', async () => {
  const friends = Array.from({ length: 20 }, (_, at) => service.person(`Friend ${at}`));
  // These requests come while Anna is offline, so they use up none of the five immediate tellings
  // per second in personalLists.ts.
  for (const friend of friends) service.im.people.requestFriend(friend, anna);
  const phone = await service.line(anna, 'phone');
  await phone.login;
  for (const friend of friends) service.im.as(friend, 'updateMyProfile', { nick: 'Renamed' });
  const told = () =>
    phone
      .events('friends')
      .at(-1)
      ?.friends.filter(({ profile }) => profile.nick === 'Renamed');
  await expect.poll(told, { timeout: 5000 }).toHaveLength(20);
  // Each rename marks Anna's list once, 20 times in all; fewer than four events show that many
  // changes shared one.
  expect(phone.events('friends').length).toBeLessThan(4);
  // Everything is told, so the phone may say from here on what it knows.
  await expect.poll(() => phone.heard.at(-1)?.upTo, { timeout: 5000 }).toBeDefined();
});

it('a friend who changes all day neither fills the line nor hides what is new', async () => {
  service.im.people.requestFriend(anna, bo);
  const phone = await service.line(anna, 'phone');
  const { upTo } = await phone.login;
  const type = TYPES.SNS_DELETE_TYPE_SINGLE;
  // Each time Bo adds Anna again, befriend marks the lists of both, so Anna's friends change at
  // least 40 times. The 40 requests stay below the hourly limit of 100.
  for (let at = 0; at < 40; at += 1) {
    service.im.as(bo, 'deleteFriends', { userIDList: [anna], type });
    service.im.people.requestFriend(bo, anna);
  }
  service.im.as(anna, 'updateFriend', { userID: bo, remark: 'Restless' });
  const told = () => phone.events('friends').at(-1)?.friends[0]?.remark;
  // While a change is still held back, no frame may carry a newer upTo than the login did. A phone
  // that came back with too high a number would be told nothing of the list by changedSince.
  expect(phone.heard.every((frame) => frame.upTo === undefined || frame.upTo === upTo)).toBe(true);
  await expect.poll(told).toBe('Restless');
  expect(phone.events('friends').length).toBeLessThan(10);
  const rename = () => service.im.as(bo, 'updateMyProfile', { nick: 'Somebody else' });
  expect(() => Array.from({ length: 40 }, rename)).toThrow();
});

it.each([
  { what: 'anybody is welcome', allowType: TYPES.ALLOW_TYPE_ALLOW_ANY, outcome: 'added' },
  { what: 'requests wait', allowType: TYPES.ALLOW_TYPE_NEED_CONFIRM, outcome: 'requested' },
  { what: 'nobody may ask', allowType: TYPES.ALLOW_TYPE_DENY_ANY, outcome: 30014 },
  { what: 'the asker is blocked', isBlocked: true, outcome: 30014 },
  { what: 'the account is not in use', isUnused: true, outcome: 30014 },
])('where $what, a request ends so: $outcome', ({ allowType, isBlocked, isUnused, outcome }) => {
  // The last two cases pass undefined here, and their refusal comes before requestFriend looks at
  // allowType.
  service.im.as(bo, 'updateMyProfile', { allowType });
  const { id = 0 } = service.accounts.byImUserId(bo) ?? {};
  if (isUnused) service.accounts.update(id, { status: 'inactive' });
  if (isBlocked) service.im.as(bo, 'block', { userIDList: [anna] });
  const ask = () => service.im.people.requestFriend(anna, bo);
  if (typeof outcome === 'number') {
    expect(ask).toThrow(expect.objectContaining({ code: outcome }));
  } else {
    expect(ask()).toBe(outcome);
    // The second request finds the friendship made, or writes over the one that waits, which the
    // limit of five a day to the same person allows.
    expect(ask()).toBe(outcome === 'added' ? 'alreadyFriends' : outcome);
  }
});

it('each keeps the name that they gave the other while they asked', () => {
  service.im.as(bo, 'updateMyProfile', { allowType: TYPES.ALLOW_TYPE_NEED_CONFIRM });
  service.im.people.requestFriend(anna, bo, { remark: 'Bo from work' });
  const type = TYPES.SNS_APPLICATION_AGREE_AND_ADD;
  service.im.as(bo, 'acceptFriend', { userID: anna, type, remark: 'Anna from work' });
  const names = [anna, bo].map((user) => service.im.as(user, 'getFriends', null)[0]?.remark);
  expect(names).toEqual(['Bo from work', 'Anna from work']);
});

it('whoever asks everybody for friendship is stopped, and can still answer those who ask', () => {
  const anna = service.person('Anna');
  const askAll = () => {
    // Each Bo is a new account, so only the limit on all requests of one person can stop the loop:
    // the 101st throws.
    for (let at = 0; at < 200; at += 1) service.im.people.requestFriend(anna, service.person('Bo'));
  };
  expect(askAll).toThrow('Too many');
  const cleo = service.person('Cleo');
  service.im.as(anna, 'updateMyProfile', { allowType: 'AllowType_Type_NeedConfirm' });
  service.im.people.requestFriend(cleo, anna);
  // Cleo's request is waiting, so the used-up limit is not asked and Anna's request counts as a
  // yes.
  expect(service.im.people.requestFriend(anna, cleo)).toBe('added');
});
