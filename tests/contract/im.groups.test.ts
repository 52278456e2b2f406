/*
 * Plays group chats between several phones in one local IM world: membership, roles, requests to
 * join, dissolving, unread counts and catching up after a lost line. Most tests make a group with
 * group(), act on one phone and poll another until the news has reached it. The helpers roles and
 * current read the group that a phone has switched to, so they tell nothing of a group that is
 * merely in its list.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { delay } from '@/foundation/flow/withTimeout';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { createImWorld, type ImWorld, type Phone } from './im/imWorld';
import { createSlowLine } from './im/slowLine';

let world: ImWorld;
let anna: Phone;
let bo: Phone;
let cleo: Phone;

beforeAll(async () => {
  world = await createImWorld();
});
afterAll(() => world.end());
// New phones for each test. One test expects Anna's list of groups to be empty at its end, so
// groups from earlier tests must not show up there.
beforeEach(async () => {
  [anna, bo, cleo] = await Promise.all([
    world.phone('Anna'),
    world.phone('Bo'),
    world.phone('Cleo'),
  ]);
});

/** A group of Anna's with Bo in it, open on both phones. */
async function group(type: 'Private' | 'Public' = TYPES.GRP_PUBLIC) {
  // Anna creates the group and so is its owner; Bo starts as a plain member. The tests of roles
  // build on this.
  const { data } = await anna.groupService.createGroup({
    name: 'Trip',
    type,
    memberList: [{ userID: bo.id }],
  });
  const { groupID } = data.group;
  for (const phone of [anna, bo]) {
    await phone.open(`GROUP${groupID}`);
    await phone.groupService.switchGroup(groupID);
    await phone.groupService.getGroupMemberList({ groupID });
  }
  return groupID;
}
/**
 * Gives lines such as "Bo Admin" in the order of the list, so comparing them checks the order of
 * the members too.
 */
const roles = (phone: Phone) =>
  phone.store
    .getData(StoreName.GRP, 'currentGroupMemberList')
    .map(({ nick, role }) => `${nick} ${role}`);
const current = (phone: Phone) => phone.store.getData(StoreName.GRP, 'currentGroup');

it('everybody hears what is said, and who is mentioned sees it in the list', async () => {
  const groupID = await group();
  // Bo leaves the chat first, so that the mention stays marked in his list. Opening the chat again
  // clears the mark.
  await bo.open('');
  const payload = { text: '@Bo look', atUserList: [bo.id] };
  await anna.chatService.sendTextAtMessage({ payload });
  const row = () => bo.conversation(`GROUP${groupID}`);
  await expect.poll(() => row()?.getLastMessage('text')).toBe('Anna: @Bo look');
  expect(row()?.groupAtInfoList).toMatchObject([{ from: anna.id, isAtAll: false }]);
  expect(row()?.groupProfile).toMatchObject({ name: 'Trip', memberCount: 2 });
  await bo.open(`GROUP${groupID}`);
  expect(row()?.groupAtInfoList).toEqual([]);
});

it('roles decide who may mute, remove and recall', async () => {
  const groupID = await group();
  const member = { groupID, userID: bo.id };
  await expect(
    bo.groupService.deleteGroupMember({ groupID, userIDList: [anna.id] }),
  ).rejects.toThrow();
  await anna.groupService.setGroupMemberMuteTime({ ...member, muteTime: 60 });
  await expect(bo.say('mmh')).rejects.toMatchObject({ code: 10017 });
  // Counted in seconds since 1970, hence the division of Date.now() by 1000. A missing value reads
  // as 0, meaning not muted.
  const muteUntil = () => current(bo)?.selfInfo?.muteUntil ?? 0;
  // The mute must be seen before it is lifted. Otherwise the wait for 0 below could end on the
  // value from before the mute.
  await expect.poll(() => muteUntil() > Date.now() / 1000).toBe(true);
  await anna.groupService.setGroupMemberMuteTime({ ...member, muteTime: 0 });
  await expect.poll(muteUntil).toBe(0);
  // The line that tells of the mute may stand below it by now.
  await bo.chatService.resendMessage(bo.messages().find(({ status }) => status === 'fail')!);

  await expect.poll(() => anna.shown().at(-1)).toBe('mmh');
  // Anna recalls a message that Bo wrote, which she may do as owner; his copy names her as the one
  // who did it.
  await anna.messages().at(-1)?.revokeMessage();
  await expect
    .poll(() => bo.messages().at(-1))
    .toMatchObject({ isRevoked: true, revoker: anna.id });

  await anna.groupService.setGroupMemberRole({ ...member, role: TYPES.GRP_MBR_ROLE_ADMIN });
  expect(roles(anna)).toEqual(['Anna Owner', 'Bo Admin']);
  await expect.poll(() => current(bo)?.selfInfo?.role).toBe('Admin');
  // Without a userID the name card is set for the caller. Bo reads it from place 0, where Anna
  // stands in his list.
  await anna.groupService.setGroupMemberNameCard({ groupID, nameCard: 'Guide' });
  const card = () => bo.store.getData(StoreName.GRP, 'currentGroupMemberList')[0]?.nameCard;
  await expect.poll(card).toBe('Guide');

  // Handing over the group makes Anna a plain member, and only then can Bo remove her. Once she is
  // gone she can neither write there nor be given the group back.
  await anna.groupService.changeGroupOwner({ groupID, newOwnerID: bo.id });
  await expect.poll(() => roles(bo)).toEqual(['Anna Member', 'Bo Owner']);
  await bo.groupService.deleteGroupMember({ groupID, userIDList: [anna.id] });
  expect(roles(bo)).toEqual(['Bo Owner']);
  await expect(anna.say('still here?')).rejects.toMatchObject({ code: 10011 });
  const toWhoeverLeft = bo.groupService.changeGroupOwner({ groupID, newOwnerID: anna.id });
  await expect(toWhoeverLeft).rejects.toMatchObject({ code: 10019 });
});

it('who asks to join waits for an owner or admin', async () => {
  const groupID = await group();
  // Listening starts before the request is made, so that its notice cannot be missed.
  const heard = anna.hear(EVENT.MESSAGE_RECEIVED);
  const joined = await cleo.chat.joinGroup({ groupID, applyMessage: 'me too' });
  expect(joined.data.status).toBe(TYPES.JOIN_STATUS_WAIT_APPROVAL);
  await expect
    .poll(() => heard.flatMap(({ data }) => data))
    .toMatchObject([{ type: TYPES.MSG_GRP_SYS_NOTICE, payload: { operationType: 1 } }]);
  const waiting = async () => (await anna.chat.getGroupApplicationList()).data.applicationList;
  const [application] = await waiting();
  expect(application).toMatchObject({ groupID, applicant: cleo.id, note: 'me too' });
  // The check only narrows the type: a missing application has already failed the expectation
  // above.
  if (application) await anna.chat.handleGroupApplication({ handleAction: 'Agree', application });
  expect(await waiting()).toEqual([]);
  await expect.poll(() => roles(anna)).toEqual(['Anna Owner', 'Bo Member', 'Cleo Member']);
  await expect.poll(() => cleo.conversation(`GROUP${groupID}`)?.getShowName()).toBe('Trip');
  // Asking again as a member is no error; the call succeeds and its status tells that she is in
  // already.
  const again = await cleo.chat.joinGroup({ groupID });
  expect(again.data.status).toBe(TYPES.JOIN_STATUS_ALREADY_IN_GROUP);
});

it('an admin who turns somebody away spares the others the request', async () => {
  const groupID = await group();
  await anna.groupService.setGroupMemberRole({ groupID, userID: bo.id, role: 'Admin' });
  await cleo.chat.joinGroup({ groupID });
  const [application] = (await bo.chat.getGroupApplicationList()).data.applicationList;
  // Cleo never became a member, yet the event names her. It tells Anna's phone that the request
  // has been dealt with by Bo.
  const heard = anna.hear(EVENT.GROUP_MEMBER_UPDATED);
  if (application) await bo.chat.handleGroupApplication({ handleAction: 'Reject', application });
  await expect.poll(() => heard.at(-1)).toMatchObject({ data: { groupID, userIDList: [cleo.id] } });
});

it('its options say who comes in, and how', async () => {
  const groupID = await group();
  const change = (joinOption: 'FreeAccess' | 'DisableApply') =>
    anna.groupService.updateGroupProfile({ groupID, joinOption });
  await change(TYPES.JOIN_OPTIONS_DISABLE_APPLY);
  await expect(cleo.chat.joinGroup({ groupID })).rejects.toThrow('禁止');
  await change(TYPES.JOIN_OPTIONS_FREE_ACCESS);
  expect((await cleo.chat.getGroupProfile({ groupID })).data.group).toMatchObject({
    joinOption: 'FreeAccess',
    memberCount: 2,
  });
  await cleo.chat.joinGroup({ groupID });
  await cleo.groupService.quitGroup(groupID);
  await anna.groupService.updateGroupProfile({ groupID, inviteOption: 'NeedPermission' });
  // Bo is a plain member, so with permission needed his invitation does not bring Cleo in and she
  // gets result 3. Anna, who is in already, is listed apart from the results.
  const invited = await bo.chat.addGroupMember({ groupID, userIDList: [cleo.id, anna.id] });
  expect(invited.data).toMatchObject({
    existedUserIDList: [anna.id],
    memberList: [{ userID: cleo.id, result: 3 }],
  });
  // The same option does not hold back the owner: Cleo is in at once, though she had left before.
  const joined = await anna.chat.addGroupMember({ groupID, userIDList: [cleo.id] });
  expect(joined.data.successUserIDList).toEqual([cleo.id]);
});

it('a dissolved group stays in the list of its members until they delete it, and can be looked at', async () => {
  const groupID = await group();
  await anna.say('bye');
  await expect.poll(() => bo.shown().at(-1)).toBe('bye');
  await anna.groupService.dismissGroup(groupID);
  // Only Bo keeps the conversation, marked as dissolved; for Anna, who dissolved the group, it
  // disappears.
  await expect.poll(() => bo.conversation(`GROUP${groupID}`)?.ending).toBe('dissolved');
  await expect.poll(() => anna.conversation(`GROUP${groupID}`)).toBeUndefined();
  await bo.open('');
  // Opening the chat anew must bring back the name and the last message, although the service now
  // refuses the group's profile with 10010.
  const opened = await bo.open(`GROUP${groupID}`);
  expect([opened?.getShowName(), bo.shown().at(-1)]).toEqual(['Trip', 'bye']);
  await bo.groupService.switchGroup(groupID);
  await expect(bo.chat.getGroupProfile({ groupID })).rejects.toMatchObject({ code: 10010 });
  await expect(bo.say('hello?')).rejects.toMatchObject({ code: 10010 });
  // A message that was refused stays in the chat, marked as failed.
  expect(bo.shown().at(-1)).toBe('hello? (fail)');
  // Unlike the dissolved group, one that has no conversation cannot be opened at all.
  await expect(bo.open('GROUPnever')).rejects.toMatchObject({ code: -100003 });
  // A second phone with Bo's credentials shows that the name and the ending do not live in the
  // first phone's memory alone.
  const next = await world.phone(bo.credentials);
  const row = () => next.conversation(`GROUP${groupID}`);
  expect([row()?.getShowName(), row()?.ending]).toEqual(['Trip', 'dissolved']);
  await row()?.deleteConversation();
  await expect.poll(row).toBeUndefined();
  expect((await anna.chat.getGroupList()).data.groupList).toEqual([]);
});

it('a new name whose answer is lost hides no newer one', async () => {
  const groupID = await group(TYPES.GRP_WORK);
  // The request reaches the service but its answer does not reach Anna, so Bo sees a name that her
  // phone does not yet know to be accepted.
  anna.goOfflineAfter('updateGroup');
  const renaming = anna.groupService.updateGroupProfile({ groupID, name: 'Hike' });
  await expect.poll(() => current(bo)?.name).toBe('Hike');
  await bo.groupService.updateGroupProfile({ groupID, name: 'Swim' });
  anna.goOnline();
  // Her call settles only after Bo has renamed the group again. Its late result must not put
  // "Hike" over the newer "Swim".
  await renaming;
  expect(current(anna)?.name).toBe('Swim');
});

it('who comes back into a group that is open sees who has come meanwhile', async () => {
  const groupID = await group();
  const { groupService } = anna;
  await groupService.deleteGroupMember({ groupID, userIDList: [bo.id] });
  await groupService.addGroupMember({ groupID, userIDList: [cleo.id] });
  await groupService.addGroupMember({ groupID, userIDList: [bo.id] });
  // Bo does not open the group again, so his phone has to fetch the list by itself. He stands last
  // because he came back after Cleo.
  await expect.poll(() => roles(bo)).toEqual(['Anna Owner', 'Cleo Member', 'Bo Member']);
});

it('a new role of one’s own is no reason to read a whole crowd again', async () => {
  const groupID = await group();
  const makeBo = async (role: 'Admin' | 'Member') => {
    await anna.groupService.setGroupMemberRole({ groupID, userID: bo.id, role });
    await expect.poll(() => roles(bo)).toEqual(['Anna Owner', `Bo ${role}`]);
  };
  // By then his phone has also heard that he is in the group.
  await makeBo('Admin');
  // The spy is set once the first change has arrived, so it counts only the reads that the second
  // one causes.
  const readAll = vi.spyOn(bo.chat, 'getGroupMemberList');
  await makeBo('Member');
  expect(readAll).not.toHaveBeenCalled();
});

it.each([
  ['', 0],
  [', after more messages than are told one by one', 2500],
  [', after messages that take their time on a slow one', 400],
])('members who come while a phone has no line are there once it is back%s', async (_, missed) => {
  // Only the case with 400 messages gets the slow line; the other two use the same relay with a
  // far higher figure.
  const line = await createSlowLine(world.port, missed === 400 ? 4000 : 1e6);
  // Bo's phone must be replaced before group() runs, since group() reads the variable to invite
  // him and to open the chat.
  bo = await world.phone('Bo', line.address);
  const groupID = await group();
  bo.goOffline();
  await anna.groupService.addGroupMember({ groupID, userIDList: [cleo.id] });
  // The flood comes after Cleo has joined, so the news of her lies beneath all the messages that
  // Bo missed.
  if (missed) await world.ask('flood', cleo.id, bo.id, missed);
  bo.goOnline();
  await expect.poll(() => roles(bo)).toEqual(['Anna Owner', 'Bo Member', 'Cleo Member']);
  line.close();
});

it.each([
  ['who has just read the newest message of a crowd and leaves has read it', 0],
  ['what came to a crowd on a phone that lay away is unread, also if it leads elsewhere then', 1],
])('%s', async (_, unread) => {
  const { groupID, members } = await world.ask('crowd', 101);
  const [writer, reader] = await Promise.all(members.slice(0, 2).map((one) => world.phone(one)));
  // The check narrows the types, since a list may be shorter than two. Should that happen, the
  // test fails here.
  if (!writer || !reader) return expect.unreachable();
  const chat = `GROUP${groupID}`;
  await Promise.all([writer.open(chat), reader.open(chat)]);
  // The phone is put away before the message comes. It still shows up in the open chat, but must
  // count as unread.
  if (unread) reader.putAway();
  await writer.say('hi');
  await expect.poll(() => reader.shown().at(-1)).toBe('hi');
  await reader.open('');
  // The list hears of a crowd's messages once a second.
  await expect.poll(() => reader.conversation(chat)?.lastMessage?.payload).toEqual({ text: 'hi' });
  await expect.poll(() => reader.conversation(chat)?.unreadCount).toBe(unread);
});

it('who leaves a crowd before its missed messages show has not read them', async () => {
  const { groupID, members } = await world.ask('crowd', 101);
  const [writer, reader] = await Promise.all(members.slice(0, 2).map((one) => world.phone(one)));
  if (!writer || !reader) return expect.unreachable();
  const chat = `GROUP${groupID}`;
  await writer.open(chat);
  await writer.say('missed');
  await expect.poll(() => reader.conversation(chat)?.unreadCount).toBe(1);
  // The newest page is still to come.
  vi.spyOn(reader.chat, 'getMessageList').mockReturnValue(new Promise(() => undefined));
  // Not awaited, because the page it waits for never comes and the test would hang.
  void reader.open(chat);
  await writer.say('seen');
  // The new message shows up although the page is missing, while the earlier one does not. The
  // phone could thus wrongly report the chat as read up to the newest.
  await expect.poll(reader.shown).toEqual(['seen']);
  // The page goes before the chat closes.
  reader.store.update(StoreName.CONV, 'seenConversationID', '');
  void reader.open('');
  // A fixed pause gives a mistaken report of reading time to arrive. Polling for 2 could succeed
  // before it did.
  await delay(400);
  const { data } = await reader.chat.getConversationProfile(chat);
  // Both messages count, the missed one and the one that was seen, and the number is asked from
  // the service, not read from the phone's own list.
  expect(data.conversation.unreadCount).toBe(2);
});
