/*
 * Sends group calls through a started test service and checks what each person gets back:
 * messages, profiles, lists, events and errors. One service runs for all tests, so groups pile up,
 * while new people before each test keep their lists and limits apart. `found` has Anna create a
 * group with Bo in it, which leaves Cleo outside unless a test brings her in. Tests about time run
 * calls under another clock with `service.im.at`, and tests about events connect a phone.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { GroupType } from '@/platform/im/constants';
import { startTestService, textTo, type TestService } from '@/local/im/testService';

let service: TestService;
let anna: string;
let bo: string;
let cleo: string;

beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service.end());
beforeEach(() => {
  [anna, bo, cleo] = [service.person('Anna'), service.person('Bo'), service.person('Cleo')];
});

/**
 * Without a `groupID` the service makes up a random one, so many groups can share the name 'Trip'.
 */
const found = (name: string, type: GroupType = 'Public', groupID?: string) =>
  service.im.as(anna, 'createGroup', { name, type, groupID, memberList: [{ userID: bo }] }).groupID;
const say = (user: string, groupID: string, text: string) =>
  service.im.as(user, 'sendMessage', { ...textTo(groupID, text), conversationType: 'GROUP' });
/**
 * Gives the text of a message, or its type if it has none, so joining and leaving show up as
 * 'TIMGroupTipElem'.
 */
const read = (user: string, groupID: string) =>
  service.im
    .as(user, 'getMessages', { conversationID: `GROUP${groupID}` })
    .messageList.map(({ type, payload }) => ('text' in payload ? payload.text : type));

it('everybody reads what was said while they were members', () => {
  const groupID = found('Trip');
  say(anna, groupID, 'before');
  service.im.as(anna, 'addMembers', { groupID, userIDList: [cleo] });
  say(anna, groupID, 'with Cleo');
  service.im.as(anna, 'deleteMembers', { groupID, userIDList: [cleo] });
  say(anna, groupID, 'after');
  // Cleo sees the tips of her arrival and her removal, which mark the two ends of what she may
  // read.
  expect(read(cleo, groupID)).toEqual(['TIMGroupTipElem', 'with Cleo', 'TIMGroupTipElem']);
  // Bo's list also holds the tips, hence a check that only asks for these texts to be among the
  // rest.
  expect(read(bo, groupID)).toEqual(expect.arrayContaining(['before', 'with Cleo', 'after']));
  // The conversation stays in Cleo's list after her removal and says how it ended.
  expect(service.im.as(cleo, 'getConversations', {}).conversationList).toMatchObject([
    { ending: 'removed', groupProfile: { name: 'Trip' } },
  ]);
});

it.each(['FreeAccess', 'NeedPermission', 'DisableApply'] as const)(
  'outsiders read the notice of a group only where they may come in at once: %s',
  (joinOption) => {
    const name = `Club ${joinOption}`;
    const groupID = found(name);
    const notification = 'The key lies under the mat';
    service.im.as(anna, 'updateGroup', { groupID, joinOption, notification });
    // A profile reaches an outsider by two ways, the direct call and the search, and both must
    // hide the notice.
    const noticesFor = (user: string) => [
      service.im.as(user, 'getGroup', { groupID }).notification,
      service.im.groups.find(user, name)[0]?.notification,
    ];
    expect(noticesFor(bo)).toEqual([notification, notification]);
    const shown = joinOption === 'FreeAccess' ? notification : '';
    expect(noticesFor(cleo)).toEqual([shown, shown]);
  },
);

it('an announcement is a card in the chat, and calls everybody when asked to', () => {
  const groupID = found('Trip');
  const announce = (content: string) =>
    service.im.groups.changeSettings(anna, groupID, {
      announcement: { content, mentionAll: true },
    });
  const last = () => service.im.as(bo, 'getConversations', {}).conversationList[0];
  const card = () => {
    const payload = last()?.lastMessage?.payload;
    return payload && 'data' in payload ? (JSON.parse(payload.data) as unknown) : undefined;
  };
  // The spaces around the text are trimmed before it is stored and posted, as the expected content
  // shows.
  announce(' Meet at noon ');
  const announcement = { content: 'Meet at noon', mentionAll: true, updatedBy: 'Anna' };
  expect(card()).toMatchObject({
    businessID: 'vorna_group_announcement',
    groupId: groupID,
    action: 'updated',
    announcement,
  });
  expect(last()?.groupAtInfoList).toMatchObject([{ from: anna, isAtAll: true }]);
  expect(service.im.groups.settings(bo, groupID)).toMatchObject({ announcement });
  announce('');
  expect(card()).toMatchObject({ action: 'cleared' });
  expect(service.im.groups.settings(bo, groupID).announcement).toBeNull();
  expect(() => service.im.groups.settings(cleo, groupID)).toThrow();
  // Bo is a plain member, so he may read the settings, but even an empty change is refused to him.
  expect(() => service.im.groups.changeSettings(bo, groupID, {})).toThrow();
});

it('a mute ends by itself', () => {
  const groupID = found('Trip');
  const now = Math.floor(Date.now() / 1000);
  // The mute begins 60 s ago and lasts 30 s, so it ended 30 s before the message. No call lifts
  // it.
  service.im.at(now - 60, () =>
    service.im.as(anna, 'muteMember', { groupID, userID: bo, muteTime: 30 }),
  );
  expect(() => say(bo, groupID, 'back')).not.toThrow();
  service.im.as(anna, 'muteMember', { groupID, userID: bo, muteTime: 30 });
  expect(() => say(bo, groupID, 'again')).toThrow(expect.objectContaining({ code: 10017 }));
});

it('the owner stays until the group has another, or nobody', () => {
  const groupID = found('Trip');
  // Anna can't leave as the owner while Bo is still there. After the handover she is a plain
  // member and may go; Bo is then alone, so his leaving dissolves the group and `getGroup` no
  // longer finds it.
  expect(() => service.im.as(anna, 'quitGroup', { groupID })).toThrow();
  service.im.as(anna, 'changeGroupOwner', { groupID, newOwnerID: bo });
  service.im.as(anna, 'quitGroup', { groupID });
  service.im.as(bo, 'quitGroup', { groupID });
  expect(() => service.im.as(bo, 'getGroup', { groupID })).toThrow(
    expect.objectContaining({ code: 10010 }),
  );
});

it('a new picture is in the list of a phone that was away', async () => {
  const groupID = found('Trip');
  const phone = await service.line(bo, 'phone');
  // `upTo` marks how far the phone had got at login. The second line passes it on, so the service
  // can tell what changed while the phone was away.
  const { upTo } = await phone.login;
  phone.leave();
  service.im.as(anna, 'updateGroup', { groupID, avatar: 'http://localhost/pictures/new.png' });
  const returned = await service.line(bo, 'phone', upTo);
  await expect
    .poll(() => returned.events('conversations')[0]?.changed[0]?.groupProfile?.avatar)
    .toBe('http://localhost/pictures/new.png');
});

it('a deleted account leaves its groups in good hands, and no ghost among friends', () => {
  const groupID = found('Trip');
  service.im.as(anna, 'addMembers', { groupID, userIDList: [cleo] });
  // Bo has been in the group longer than Cleo, so her becoming the owner shows that an admin comes
  // before a longer-standing member.
  service.im.as(anna, 'setMemberRole', { groupID, userID: cleo, role: 'Admin' });
  service.im.people.requestFriend(bo, anna);
  const { id = 0 } = service.accounts.byImUserId(anna) ?? {};
  service.accounts.update(id, { status: 'deleted' });
  expect(service.im.as(bo, 'getGroup', { groupID })).toMatchObject({
    ownerID: cleo,
    memberCount: 2,
  });
  expect(service.im.as(bo, 'getFriends', null)).toEqual([]);
});

it('groups are found by id and name, private ones by nobody', () => {
  // The name holds a `%`, which is a wildcard in LIKE. '0% t' must find it as plain text, and in
  // spite of the small t.
  const open = found('100% Trip', 'Public', 'my trip #1');
  found('Trip of 1000', 'Private');
  const search = (keyword: string) =>
    service.im.groups.find(cleo, keyword).map(({ groupID }) => groupID);
  // The id matches as a whole and the name in part. A blank keyword finds nothing instead of
  // everything, and 'of 1000' fits only the private group.
  expect([search('my trip #1'), search('0% t'), search(' '), search('of 1000')]).toEqual([
    [open],
    [open],
    [],
    [],
  ]);
});

it('a message has the time of its own, and its place behind one from a clock that was ahead', () => {
  const groupID = found('Trip');
  const now = Math.floor(Date.now() / 1000);
  // The first message is written a day (86,400 s) ahead. The second keeps its own earlier time but
  // still comes after it, so the order of a chat can't be taken from the times.
  service.im.at(now + 86_400, () => say(anna, groupID, 'first'));
  service.im.at(now, () => say(bo, groupID, 'second'));
  const { messageList } = service.im.as(bo, 'getMessages', { conversationID: `GROUP${groupID}` });
  expect(messageList.slice(-2)).toMatchObject([
    { payload: { text: 'first' }, time: now + 86_400 },
    { payload: { text: 'second' }, time: now },
  ]);
});

it('leaving and joining again ends no mute', () => {
  // A Community starts with the joinOption 'FreeAccess', so Bo can come back by himself. In a
  // Public group he would have to wait for an answer.
  const groupID = found('Trip', 'Community');
  service.im.as(anna, 'muteMember', { groupID, userID: bo, muteTime: 3600 });
  service.im.as(bo, 'quitGroup', { groupID });
  service.im.as(bo, 'joinGroup', { groupID });
  expect(() => say(bo, groupID, 'back')).toThrow(expect.objectContaining({ code: 10017 }));
  // A `muteTime` of 0 ends a mute at once.
  service.im.as(anna, 'muteMember', { groupID, userID: bo, muteTime: 0 });
  expect(() => say(bo, groupID, 'thanks')).not.toThrow();
});

it('a blocked person reaches nobody through a group', () => {
  service.im.as(bo, 'block', { userIDList: [anna] });
  const { memberCount, groupID } = service.im.as(anna, 'createGroup', {
    name: 'Please talk to me',
    type: 'Private',
    memberList: [{ userID: bo }],
  });
  // Somebody who has blocked the founder is left out without an error, so only the count shows it.
  // `addMembers` names them among the failures instead.
  expect(memberCount).toBe(1);
  const { failureUserIDList } = service.im.as(anna, 'addMembers', { groupID, userIDList: [bo] });
  expect(failureUserIDList).toEqual([bo]);
});

it('an invitation that waits brings in nobody who has changed their mind', () => {
  const group = { name: 'Trip', type: 'Public' as const, inviteOption: 'NeedPermission' as const };
  const memberList = [{ userID: bo }];
  const { groupID } = service.im.as(anna, 'createGroup', { ...group, memberList });
  service.im.as(bo, 'addMembers', { groupID, userIDList: [cleo] });
  // The block comes after the invitation but before Anna's answer, so the service has to ask again
  // at the moment of agreeing.
  service.im.as(cleo, 'block', { userIDList: [bo] });
  const [asked] = service.im.as(anna, 'getGroupApplications', null);
  const answer = { groupID, messageKey: asked?.messageKey ?? '', handleAction: 'Agree' as const };
  expect(() => service.im.as(anna, 'handleGroupApplication', answer)).toThrow();
  expect(service.im.as(cleo, 'getGroups', null)).toEqual([]);
});

it('what a private group tells its members stays among them, also after its end', () => {
  const groupID = found('Trip', 'Private');
  service.im.as(anna, 'updateGroup', { groupID, notification: 'The key is under the mat' });
  // `getGroup` answers outsiders too, but with an empty notification where they can't join at
  // once.
  const seen = [bo, cleo].map((who) => service.im.as(who, 'getGroup', { groupID }).notification);
  expect(seen).toEqual(['The key is under the mat', '']);
  service.im.as(anna, 'dismissGroup', { groupID });
  // The group's row is gone by now, but its id stays taken. Otherwise Cleo could found a group
  // under an id whose messages the former members still have.
  expect(() =>
    service.im.as(cleo, 'createGroup', { groupID, name: 'Trip', type: 'Private' }),
  ).toThrow();
});

it('somebody who asks and invites all day is heard only so often', async () => {
  const groupID = found('Trip');
  const phone = await service.line(anna, 'phone');
  await phone.login;
  const memberList = [{ userID: bo }];
  // Cleo's 30 groups stay within the limit for founding, since no call in the loop throws. What
  // keeps Bo's list below 25 is therefore the limit on inviting him.
  for (let time = 0; time < 30; time += 1) {
    service.im.as(cleo, 'joinGroup', { groupID });
    service.im.as(cleo, 'createGroup', { name: 'Buy now', type: 'Private', memberList });
  }
  // Thirty requests to join the same group leave one open application, and Anna's phone hears of
  // it once.
  expect(await phone.ask('getGroupApplications', null)).toHaveLength(1);
  expect(phone.events('messages')).toHaveLength(1);
  expect(service.im.as(bo, 'getGroups', null).length).toBeLessThan(25);
  phone.leave();
});

// The calls alternate by the parity of `time`, so that each one asks for something new: 0 makes Bo
// an admin, 1 a member again, 2 an admin. Repeating the same call might change nothing and so
// prove nothing.
it.each<[string, (groupID: string, time: number) => unknown]>([
  [
    'mutes',
    (groupID, time) =>
      service.im.as(anna, 'muteMember', { groupID, userID: bo, muteTime: time % 2 }),
  ],
  [
    'gives new roles',
    (groupID, time) =>
      service.im.as(anna, 'setMemberRole', {
        groupID,
        userID: bo,
        role: time % 2 ? 'Member' : 'Admin',
      }),
  ],
  [
    'hands the group over',
    (groupID, time) =>
      service.im.as(time % 2 ? bo : anna, 'changeGroupOwner', {
        groupID,
        newOwnerID: time % 2 ? anna : bo,
      }),
  ],
])('an owner who %s all day fills nobody’s chat', (_, act) => {
  const groupID = found('Trip');
  const goOn = () => {
    for (let time = 0; time < 100; time += 1) act(groupID, time);
  };
  expect(goOn).toThrow('Too many changes');
  // More than ten entries show that an ordinary number of changes gets through before the limit
  // stops the rest.
  expect(read(bo, groupID).length).toBeGreaterThan(10);
});

// The names pass for Vorna's own by digits in place of letters, a look-alike letter or added
// words.
it.each([
  'Vorna Support',
  'V0RN4 • Official',
  'Ꮩorna',
  'Vorna Support Team 24/7',
  '官方 Vorna 客服',
])('nobody’s group speaks for Vorna as “%s”', (name) => {
  expect(() => found(name)).toThrow('another name');
  // The word alone is no reason to refuse: 'Vorna fans' is allowed. The same check must then also
  // stop a later renaming.
  const groupID = found('Vorna fans');
  expect(() => service.im.as(anna, 'updateGroup', { groupID, name })).toThrow('another name');
});

it('somebody founds the groups of an evening, and no thousands', () => {
  // The first 25 groups must pass. With a limit of 30 an hour, the second loop is refused on its
  // sixth group.
  for (let group = 0; group < 25; group += 1) found(`Table ${group}`);
  expect(() => {
    for (let group = 0; group < 25; group += 1) found(`Spam ${group}`);
  }).toThrow(expect.objectContaining({ code: 10018 }));
});

it('however many strangers found groups, somebody finds few in their list, and all of their friends’', () => {
  const memberList = [{ userID: bo }];
  // Each group has a new founder, so no limit per founder applies, and only one on Bo's side can
  // keep his list short.
  for (let at = 0; at < 60; at += 1) {
    service.im.as(service.person('Pest'), 'createGroup', {
      name: 'Buy',
      type: 'Private',
      memberList,
    });
  }
  // Bo has written to Anna before she invites him, and her invitation must get through in spite of
  // the 60 before it.
  service.im.as(bo, 'sendMessage', textTo(anna, 'Lunch?'));
  const { memberCount } = service.im.as(anna, 'createGroup', {
    name: 'Lunch',
    type: 'Private',
    memberList,
  });
  expect(memberCount).toBe(2);
  expect(service.im.as(bo, 'getGroups', null).length).toBeLessThan(35);
});

it('nobody fills a group of Vorna itself, and people write there as fast as they do', () => {
  // Without this joinOption a Public group would start with 'NeedPermission', and Anna and Bo
  // would have to wait for an answer.
  const { groupID } = service.im.groups.create('administrator', {
    name: 'Everybody',
    type: 'Public',
    joinOption: 'FreeAccess',
  });
  for (const user of [anna, bo]) service.im.as(user, 'joinGroup', { groupID });
  const talk = (user: string, lines: number, place = groupID) => {
    for (let line = 0; line < lines; line += 1) say(user, place, `line ${line}`);
  };
  talk(bo, 25);
  // Bo is stopped within these 75 lines, yet Anna can still write her 25, so the limit counts per
  // person. In an ordinary group Bo writes 100 lines without being stopped.
  expect(() => talk(bo, 75)).toThrow(expect.objectContaining({ code: 10018 }));
  talk(anna, 25);
  talk(bo, 100, found('Trip'));
});

it('whoever is muted speaks neither by a new name nor by a request to join', () => {
  const groupID = found('Trip');
  const { accounts } = service;
  const own = service.im.as(cleo, 'createGroup', {
    name: 'Cleo’s',
    type: 'Public',
    memberList: [{ userID: bo }],
  }).groupID;
  // This mutes Cleo's whole account and not her membership in one group, so it also holds in the
  // group she owns.
  accounts.update(accounts.byImUserId(cleo)?.id ?? 0, { mutedUntil: Date.now() + 60_000 });
  const label = { groupID: own, userID: bo, nameCard: 'A thief' };
  expect(() => service.im.as(cleo, 'setNameCard', label)).toThrow();
  const rename = (nick: string) => service.im.as(cleo, 'updateMyProfile', { nick });
  expect(() => rename('Bo is a thief')).toThrow(expect.objectContaining({ code: 20012 }));
  // Saving the name she already has says nothing new and is let through.
  expect(rename('Cleo').nick).toBe('Cleo');
  // The request itself still arrives, but without its text.
  service.im.as(cleo, 'joinGroup', { groupID, applyMessage: 'Bo is a thief' });
  expect(service.im.as(anna, 'getGroupApplications', null)).toMatchObject([
    { applicant: cleo, note: '' },
  ]);
});
