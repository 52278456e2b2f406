import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { createImWorld, type ImWorld, type Phone } from './im/imWorld';

let world: ImWorld;
let anna: Phone;
let bo: Phone;

beforeAll(async () => {
  world = await createImWorld();
});
afterAll(() => world.end());
beforeEach(async () => {
  [anna, bo] = await Promise.all([world.phone('Anna'), world.phone('Bo')]);
});

const friends = (phone: Phone) =>
  phone.store
    .getData(StoreName.FRIEND, 'friendList')
    .map(({ remark, profile }) => remark || profile.nick);
const relation = async (of: Phone, to: Phone) => {
  const request = { userIDList: [to.id], type: TYPES.SNS_CHECK_TYPE_BOTH };
  return (await of.chat.checkFriend(request)).data.successUserIDList[0]?.relation;
};

it('a request waits for its answer, and both hear of the new friendship', async () => {
  await bo.chat.updateMyProfile({ allowType: TYPES.ALLOW_TYPE_NEED_CONFIRM });
  expect(await world.ask('requestFriend', anna.id, bo.id, 'Anna from work')).toBe('requested');
  const applications = () => bo.store.getData(StoreName.FRIEND, 'friendApplicationList');
  await expect
    .poll(applications)
    .toMatchObject([
      { userID: anna.id, nick: 'Anna', wording: 'Anna from work', type: 'Pendency_Type_ComeIn' },
    ]);
  expect((await bo.chat.getFriendApplicationList()).data.unreadCount).toBe(1);
  await bo.chat.setFriendApplicationRead();
  expect((await bo.chat.getFriendApplicationList()).data.unreadCount).toBe(0);
  expect(await relation(anna, bo)).not.toBe(TYPES.SNS_TYPE_BOTH_WAY);

  const heard = [anna, bo].map((phone) => [
    phone.hear(EVENT.FRIEND_LIST_UPDATED),
    phone.hear(EVENT.FRIEND_APPLICATION_LIST_UPDATED),
  ]);
  const type = TYPES.SNS_APPLICATION_AGREE_AND_ADD;
  await bo.chat.acceptFriendApplication({ userID: anna.id, type, remark: '' });
  await expect.poll(() => heard.flat().every((events) => events.length > 0)).toBe(true);
  expect([friends(anna), friends(bo), applications()]).toEqual([['Bo'], ['Anna'], []]);
  expect(await relation(anna, bo)).toBe(TYPES.SNS_TYPE_BOTH_WAY);
});

it('refused and withdrawn requests go away', async () => {
  await bo.chat.updateMyProfile({ allowType: TYPES.ALLOW_TYPE_NEED_CONFIRM });
  await world.ask('requestFriend', anna.id, bo.id);
  const type = TYPES.SNS_APPLICATION_SENT_TO_ME;
  await bo.chat.deleteFriendApplication({ userID: anna.id, type });
  expect((await bo.chat.getFriendApplicationList()).data.friendApplicationList).toEqual([]);
  await world.ask('requestFriend', anna.id, bo.id);
  await bo.chat.refuseFriendApplication({ userID: anna.id });
  expect((await bo.chat.getFriendApplicationList()).data.friendApplicationList).toEqual([]);
  expect(friends(bo)).toEqual([]);
});

it('a remark names the friend everywhere, until the friendship ends', async () => {
  await world.befriend(anna, bo);
  await world.ask('flood', bo.id, anna.id, 1);
  await anna.chat.updateFriend({ userID: bo.id, remark: 'Brother' });
  await expect.poll(() => friends(anna)).toEqual(['Brother']);
  await expect.poll(() => anna.conversation(`C2C${bo.id}`)?.getShowName()).toBe('Brother');
  const { data } = await anna.chat.getFriendProfile({ userIDList: [bo.id] });
  expect(data[0]).toMatchObject({ remark: 'Brother', profile: { nick: 'Bo' } });
  await anna.chat.deleteFriend({ userIDList: [bo.id], type: TYPES.SNS_DELETE_TYPE_BOTH });
  await expect.poll(() => [friends(anna), friends(bo)]).toEqual([[], []]);
});

it('a blocked sender is refused, and the message says so', async () => {
  await bo.chat.addToBlacklist({ userIDList: [anna.id] });
  expect((await bo.chat.getBlacklist()).data).toEqual([anna.id]);
  await anna.open(`C2C${bo.id}`);
  await expect(anna.say('hello?')).rejects.toMatchObject({ code: 20007 });
  expect(anna.messages()[0]).toMatchObject({ status: 'fail', _errorCode: 20007 });
  await bo.chat.removeFromBlacklist({ userIDList: [anna.id] });
  await anna.messages()[0]?.resendMessage();
  expect(anna.shown()).toEqual(['hello?']);
});

it('others see a changed profile with its custom fields', async () => {
  const field = { key: 'Tag_Profile_Custom_Privacy', value: '{"whoCanMessage":"off"}' };
  await anna.chat.updateMyProfile({ nick: 'Anne', avatar: 'http://localhost/pictures/b.png' });
  await anna.chat.updateMyProfile({ profileCustomField: [field] });
  const { data } = await bo.userService.getUserProfile({ userIDList: [anna.id, 'nobody'] });
  expect(data).toMatchObject([
    { nick: 'Anne', avatar: 'http://localhost/pictures/b.png', profileCustomField: [field] },
  ]);
  await expect.poll(() => anna.store.getData(StoreName.USER, 'userProfile')?.nick).toBe('Anne');
  expect((await anna.userService.getUserProfile()).data.userProfile.nick).toBe('Anne');
});

it('who wants no messages gets none, and all of them afterwards', async () => {
  await world.befriend(anna, bo);
  await Promise.all([anna.open(`C2C${bo.id}`), bo.open(`C2C${anna.id}`)]);
  await anna.say('before');
  await expect.poll(bo.shown).toEqual(['before']);
  const news = bo.hear(EVENT.MESSAGE_RECEIVED);
  const receive = (option: 0 | 1) => bo.chat.setAllReceiveMessageOpt(option);
  await receive(TYPES.V2TIM_NOT_RECEIVE_MESSAGE);
  await anna.say('one');
  bo.goOffline();
  await anna.say('two');
  bo.goOnline();
  await bo.say('mine');
  await expect.poll(anna.shown).toEqual(['before', 'one', 'two', 'mine']);
  await anna.say('three');
  // Events keep their order: after this answer, 'three' would have arrived.
  await bo.chat.getBlacklist();
  expect([bo.shown(), news]).toEqual([['before', 'mine'], []]);
  await receive(TYPES.V2TIM_RECEIVE_MESSAGE);
  await expect.poll(bo.shown).toEqual(['before', 'one', 'two', 'mine', 'three']);
});
