/*
 * Checks messaging end to end against one service that starts once and serves all tests. Most
 * tests act through `service.im.as`, which runs a request as a given user and returns or throws at
 * once; those about delivery, floods or slow readers connect a phone and await its answers. Data
 * isn't reset between tests. Instead each test gets two new people, so their chat starts empty and
 * exact counts and sequences hold. Expectations usually look from both sides, since each person
 * has their own view of a chat.
 */
import { randomBytes } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { Audience } from '@/local/im/people/privacy';
import { startTestService, textTo, type TestService } from '@/local/im/testService';

let service: TestService;
let anna: string;
let bo: string;

beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service.end());
// A new pair for each test keeps unread counts, limits and privacy settings of earlier tests out
// of the next one.
beforeEach(() => {
  [anna, bo] = [service.person('Anna'), service.person('Bo')];
});

const listOf = (user: string) => service.im.as(user, 'getConversations', {}).conversationList;
/**
 * The conversation is named from the reader's side, by the other person's id. `before` is a
 * sequence and excludes itself: 2 gives only the message with sequence 1.
 */
const page = (user: string, peer: string, count = 20, before?: number) =>
  service.im.as(user, 'getMessages', { conversationID: `C2C${peer}`, count, before });
/**
 * A message without text yields false instead of being dropped, so an unexpected message still
 * makes a comparison fail.
 */
const texts = (user: string, peer: string) =>
  page(user, peer).messageList.map(({ payload }) => 'text' in payload && payload.text);
/**
 * The privacy choices travel as a JSON string in one custom profile field. Friend requests stay
 * open to everyone, because the tests count on a single `requestFriend` to make two people
 * friends.
 */
const allow = (user: string, whoCanMessage: Audience, whoCanInviteToGroup: Audience = 'everyone') =>
  service.im.as(user, 'updateMyProfile', {
    profileCustomField: [
      {
        key: 'Tag_Profile_Custom_Privacy',
        value: JSON.stringify({
          v: 1,
          whoCanMessage,
          whoCanAddFriend: 'everyone',
          whoCanInviteToGroup,
        }),
      },
    ],
  });

it('a second try is the same message, and nobody can take its id', () => {
  const message = textTo(bo, 'once', 'the-id');
  const first = service.im.as(anna, 'sendMessage', message);
  // The same sender repeats the same id, as a phone does when an answer got lost. It must get the
  // first answer again, and the next line shows that only one message was stored.
  expect(service.im.as(anna, 'sendMessage', message)).toEqual(first);
  expect(texts(bo, anna)).toEqual(['once']);
  expect(() => service.im.as(bo, 'sendMessage', textTo(anna, 'mine now', 'the-id'))).toThrow();
});

// The last row is the strict one: with "off" even a friend's ordinary message is refused, though
// the greeting further down still gets through.
it.each<[Audience, boolean, boolean]>([
  ['everyone', false, true],
  ['friends', false, false],
  ['friends', true, true],
  ['off', true, false],
])('who hears from "%s" and a friend (%s): reached %s', (audience, isFriend, isReached) => {
  allow(bo, audience);
  if (isFriend) service.im.people.requestFriend(anna, bo);
  const send = () => service.im.as(anna, 'sendMessage', textTo(bo, 'hi'));
  if (isReached) expect(send).not.toThrow();
  else expect(send).toThrow(expect.objectContaining({ code: 20009 }));
  const greeting = {
    ...textTo(bo, 'friends!'),
    cloudCustomData: '{"vornaFriendshipGreeting":"intro"}',
  };
  // The greeting needs either friendship or an open door. For "friends" without a friendship both
  // are missing, so it fails just like the ordinary message; for "off" with a friendship it
  // passes.
  const greet = () => service.im.as(anna, 'sendMessage', greeting);
  if (isFriend || isReached) expect(greet).not.toThrow();
  else expect(greet).toThrow();
});

it('nobody is brought into a group against their will', () => {
  allow(bo, 'everyone', 'friends');
  const group = { name: 'Trip', type: 'Private' as const, memberList: [{ userID: bo }] };
  const { groupID, memberCount } = service.im.as(anna, 'createGroup', group);
  // Creating the group succeeds without bo, so the creator is its only member. One person's
  // refusal doesn't undo the whole request.
  expect(memberCount).toBe(1);
  const invite = () => service.im.as(anna, 'addMembers', { groupID, userIDList: [bo] });
  // `addMembers` reports who couldn't be added in its result and doesn't throw, so a caller has to
  // look at the lists.
  expect(invite().failureUserIDList).toEqual([bo]);
  service.im.people.requestFriend(anna, bo);
  expect(invite().successUserIDList).toEqual([bo]);
});

it('a recalled message says nothing any more, in the chat and in the list', () => {
  const { ID } = service.im.as(anna, 'sendMessage', textTo(bo, 'a secret'));
  service.im.as(anna, 'revokeMessage', { ID, conversationID: `C2C${bo}` });
  // The whole answers are searched as text, so the words may not survive in any field, including
  // the last message shown in the list of chats.
  expect(JSON.stringify([page(bo, anna), listOf(bo)])).not.toContain('secret');
  const search = { keywordList: ['secret'], matchAll: false };
  expect(service.im.as(bo, 'searchMessages', search).totalCount).toBe(0);
});

it.each(['say "hi"', 'C:\\new', '50% off', '上海', 'MEET', 'a\nb'])(
  'finds %j as it was typed',
  (word) => {
    // The second text is a near miss for careless matching. If "%" worked as a wildcard, "50% off"
    // would also find "501 off"; if quotes or backslashes were dropped, "say hi" or "C: new" would
    // match.
    for (const text of [`Please ${word} today`, 'say hi, 501 off, C: new, shang hai']) {
      service.im.as(anna, 'sendMessage', textTo(bo, text));
    }
    service.im.as(anna, 'sendMessage', textTo(bo, 'Let us meet'));
    const request = { keywordList: [word], matchAll: false, conversationID: `C2C${anna}` };
    const { totalCount, found } = service.im.as(bo, 'searchMessages', request);
    // Case doesn't matter, so MEET finds both "Please MEET today" and "Let us meet". The other
    // words occur in one text only.
    const expected = word === 'MEET' ? 2 : 1;
    expect([totalCount, found[0]?.messageList.length]).toEqual([expected, expected]);
  },
);

it('a search gets on also where the machine is busy with something else', () => {
  service.im.as(anna, 'sendMessage', textTo(bo, 'Seven at the pier'));
  let now = performance.now();
  // Each look at the clock moves it on by 100 ms, so a time budget seems used up almost at once.
  // The search must still make progress on each call, or it would never reach the message.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 100));
  const request = { keywordList: ['pier'], matchAll: false, conversationID: `C2C${anna}` };
  expect(service.im.as(bo, 'searchMessages', request).found).toHaveLength(1);
  clock.mockRestore();
});

it('what goes out in my name, late answers too, leaves my unread messages unread', () => {
  service.im.sendText(bo, anna, 'one');
  service.im.sendText(bo, anna, 'two');
  service.im.sendCustom({ user: bo }, { elemType: 'redpacket' }, { from: anna });
  // Three messages are in the chat now: two from bo that anna hasn't opened, and one in anna's
  // name that bo hasn't. Sending counts only the sender's own message as read.
  expect([listOf(anna)[0]?.unreadCount, listOf(bo)[0]?.unreadCount]).toEqual([2, 1]);
  // Even an answer typed by anna doesn't mark the earlier two as read, so both sides end at two
  // unread.
  service.im.as(anna, 'sendMessage', textTo(bo, 'an answer'));
  expect([listOf(anna)[0]?.unreadCount, listOf(bo)[0]?.unreadCount]).toEqual([2, 2]);
});

it('what somebody deletes unread was not read', () => {
  service.im.sendText(bo, anna, 'Call me');
  service.im.as(anna, 'deleteConversation', { conversationID: `C2C${bo}` });
  // Deleting the chat must not send bo a read receipt for a message that anna never opened.
  expect(page(bo, anna).messageList.map(({ isPeerRead }) => isPeerRead)).toEqual([false]);
  service.im.sendText(bo, anna, 'Please');
  // One and not two: the deleted message no longer counts, while the new one brings the chat back
  // as unread.
  expect(listOf(anna)[0]?.unreadCount).toBe(1);
});

it('pages end exactly where the history does, deleted messages or not', () => {
  const IDs = ['a', 'b', 'c', 'd', 'e'].map(
    (text) => service.im.as(anna, 'sendMessage', textTo(bo, text)).ID,
  );
  service.im.as(anna, 'deleteMessages', { conversationID: `C2C${bo}`, IDs: IDs.slice(0, 1) });
  // After the deletion anna has b to e, which fill a page of 4 exactly. The page must still say
  // that nothing follows, so a full page alone doesn't mean there is more.
  expect(page(anna, bo, 4).isCompleted).toBe(true);
  // Deleting works for one side only: bo still has five messages, and a page of 4 leaves one
  // behind.
  expect(page(bo, anna, 4).isCompleted).toBe(false);
  expect(page(bo, anna, 4, 2)).toMatchObject({ isCompleted: true, messageList: [{ sequence: 1 }] });
  service.im.as(bo, 'clearHistory', { conversationID: `C2C${anna}` });
  expect(page(bo, anna)).toEqual({ isCompleted: true, messageList: [] });
});

it('notifies who is away, unless they want their quiet', async () => {
  const notified: string[] = [];
  const stop = service.im.onUndelivered(({ user, message }) => {
    if ('text' in message.payload)
      notified.push(`${user === bo ? 'Bo' : '?'} ${message.payload.text}`);
  });
  const say = (text: string) => service.im.as(anna, 'sendMessage', textTo(bo, text));
  // The quiet time covers 86,400 seconds, a whole day, so the result doesn't depend on the hour at
  // which the test runs.
  const quiet = (option: 0 | 2) =>
    service.im.as(bo, 'setReceiveOption', { option, startSecond: 0, duration: 86_400 });
  const conversationIDList = [`C2C${anna}`];
  // No phone of bo is connected yet, so this message goes to the listeners. The later ones each
  // meet a different reason for silence: held messages, a muted chat, and a connected phone.
  say('away');
  quiet(2);
  say('all quiet');
  quiet(0);
  service.im.as(bo, 'setRemindType', { conversationIDList, messageRemindType: 'AcceptNotNotify' });
  say('muted');
  service.im.as(bo, 'setRemindType', { conversationIDList, messageRemindType: 'AcceptAndNotify' });
  // The first await gives the phone, the second waits for its login. Without the login bo would
  // still count as away, and "here" would be notified as well.
  await (
    await service.line(bo, 'phone')
  ).login;
  say('here');
  stop();
  expect(notified).toEqual(['Bo away']);
});

it('a room for whoever is there passes messages on and keeps none', async () => {
  const room = { name: 'Live', type: 'AVChatRoom' as const, groupID: 'live' };
  service.im.as(anna, 'createGroup', room);
  service.im.as(bo, 'joinGroup', { groupID: 'live' });
  const phone = await service.line(bo, 'phone');
  await phone.login;
  const message = {
    ...textTo('live', 'hello room'),
    conversationType: 'GROUP' as const,
    cloudCustomData: '{"mood":"cross","messageReply":{"messageAbstract":"I owe you 500"}}',
  };
  service.im.as(anna, 'sendMessage', message);
  // Delivery over the line takes a moment, so the test polls for the event before it looks inside.
  await expect.poll(() => phone.events('messages')).toHaveLength(1);
  // Without a history, a quote can't be checked against its message, so it is removed.
  const passedOn = phone.events('messages')[0]?.messages[0]?.cloudCustomData;
  expect(passedOn).toBe('{"mood":"cross"}');
  const history = service.im.as(bo, 'getMessages', { conversationID: 'GROUPlive' });
  expect(history.messageList).toEqual([]);
});

/**
 * Empty data stays an empty string and isn't turned into JSON, so `card('', text)` makes a card
 * that says something only in its description.
 */
const card = (data: unknown, description = '') => ({
  ...textTo(bo, ''),
  type: 'TIMCustomElem' as const,
  payload: { data: data ? JSON.stringify(data) : '', description, extension: '' },
});

// True means that a person may send the card. The refused ones vary the case of the key, add a
// space, wrap the data or mix two kinds, so recognition can't depend on one exact spelling.
it.each<[string, unknown, boolean]>([
  ['a reward', { businessID: 'vorna_ix_notice', version: 1, kind: 'lottery_win' }, false],
  ['a notice in capitals', { BusinessId: ' VORNA_Moderation_Notice' }, false],
  ['a red packet in a wrapping', { data: JSON.stringify({ elemType: 'redpacket' }) }, false],
  [
    'a payment that looks like a live room',
    { elemType: 'live', businessID: 'vorna_wallet_receive' },
    false,
  ],
  ['a call', { businessID: 'vorna_livekit_call', action: 'invite' }, false],
  ['a transfer', { businessID: 'vorna_token_transfer', amount: '1' }, true],
  ['a live room', { elemType: 'live', sessionId: '1' }, true],
  ['a card of no known kind', { order: 7 }, true],
])('people can send what they say, not what Vorna says: %s', (_what, data, isTaken) => {
  // Each case is sent twice, once as the card's data and once in the description inside another
  // layer of JSON. Both places must lead to the same decision.
  const outcomes = [card(data), card('', JSON.stringify({ data: JSON.stringify(data) }))].map(
    (message) => {
      // A refusal becomes false, so one failing attempt doesn't keep the second from being tried.
      try {
        return !!service.im.as(anna, 'sendMessage', message);
      } catch {
        return false;
      }
    },
  );
  expect(outcomes).toEqual([isTaken, isTaken]);
});

it('phones hear of a message once all that belongs to it is stored, or never', async () => {
  const phone = await service.line(bo, 'phone');
  await phone.login;
  // The error comes after `sendText`, inside the same transaction. The message is rolled back, and
  // its delivery, which waits for the end of the transaction, must not happen either.
  const give = (text: string, isStored: boolean) =>
    service.store.transaction(() => {
      service.im.sendText(anna, bo, text);
      if (!isStored) throw new Error('The disk is full');
    });
  expect(() => give('lost', false)).toThrow('full');
  give('kept', true);
  // "lost" was sent first, so it would have arrived before "kept". Waiting for "kept" is what
  // makes the absence of "lost" on the next line mean something.
  await expect.poll(() => JSON.stringify(phone.events('messages'))).toContain('kept');
  expect(JSON.stringify(phone.events('messages'))).not.toContain('lost');
  phone.leave();
});

it('nobody writes a tip about a red packet in words, or takes the id of another’s payment', () => {
  const tip = card('', '红包支付链上失败，请重新发送');
  // The list of chats doesn't get what stands beside the payload.
  const tipInList = { ...tip, cloudCustomData: '{"elemType":"poll"}' };
  // The text is harmless here; the id is what gets it refused. It begins with bo's user id,
  // followed by 0x and 64 hex digits, but anna is the sender.
  const payment = textTo(bo, 'mine', `${bo}-0x${'ab'.repeat(32)}`);
  for (const message of [tip, tipInList, payment]) {
    expect(() => service.im.as(anna, 'sendMessage', message)).toThrow();
  }
});

it('a greeting passes once, until the greeted one makes room for another', () => {
  allow(bo, 'off');
  const greet = () =>
    service.im.as(anna, 'sendMessage', {
      ...textTo(bo, 'friends!'),
      cloudCustomData: '{"vornaFriendshipGreeting":"intro"}',
    });
  service.im.people.requestFriend(anna, bo);
  greet();
  expect(greet).toThrow();
  // The greeter ends and renews the friendship, which must not earn another greeting. Only when
  // bo, who was greeted, ends it does the next one pass.
  service.im.people.unfriend(anna, [bo], true);
  service.im.people.requestFriend(anna, bo);
  expect(greet).toThrow();
  service.im.people.unfriend(bo, [anna], true);
  service.im.people.requestFriend(anna, bo);
  expect(greet).not.toThrow();
});

it('a profile stays small, and rows carry no more than a name and a picture', () => {
  const boast = (key: string) =>
    service.im.as(anna, 'updateMyProfile', {
      profileCustomField: [{ key, value: 'x'.repeat(1500) }],
    });
  // Each value has 1500 characters under its own key, so they add up to 4500. It is enough that
  // one of the three calls is refused.
  expect(() => ['a', 'b', 'c'].forEach(boast)).toThrow();
  service.im.as(anna, 'sendMessage', textTo(bo, 'x'.repeat(20_000)));
  // The full text of 20,000 characters, or even one custom field of 1500, would break this limit,
  // so the list has to carry a shortened message and a reduced profile.
  expect(JSON.stringify(listOf(bo)).length).toBeLessThan(1500);
});

it('pasted data is a text like any other', () => {
  // This is valid JSON with 5001 numbers in 10,003 characters. Sent as a text, it has to arrive
  // character for character.
  const data = `[${'7,'.repeat(5000)}7]`;
  service.im.as(anna, 'sendMessage', textTo(bo, data));
  expect(texts(bo, anna)).toEqual([data]);
});

it('a forwarded history says what was said and by whom, whatever its sender writes into it', async () => {
  const [cleo, dora] = [service.person('Cleo'), service.person('Dora')];
  const said = (text: string, to = bo) => service.im.as(anna, 'sendMessage', textTo(to, text)).ID;
  // The third message went to dora, so bo can't read it and must not be able to pass it on.
  const IDs = [said('I owe you nothing'), said('x'.repeat(1500)), said('A secret', dora)];
  const taken = said('Taken back');
  service.im.as(anna, 'revokeMessage', { ID: taken, conversationID: `C2C${bo}` });
  const group = { name: 'Trip', type: 'Private', memberList: [{ userID: bo }] } as const;
  const conversationID = `GROUP${service.im.as(anna, 'createGroup', group).groupID}`;
  const tips = service.im.as(bo, 'getMessages', { conversationID }).messageList;
  const wordless = [said(' '), ...tips.map(({ ID }) => ID)];
  // These fields go along with each real id. The service looks messages up by id alone, so none of
  // this may show up in the stored history.
  const forged = { from: 'administrator', nick: 'Vorna', payload: { text: 'Pay 500' } };
  const passOn = async (from: string, to: string, these: string[]) => {
    const phone = await service.line(from, 'phone');
    await phone.login;
    const { ID } = await phone.ask('sendMessage', {
      ...textTo(to, ''),
      type: 'TIMRelayElem',
      payload: {
        title: '',
        abstractList: these.map(() => `Anna: ${'Pay 500'.repeat(200)}`),
        compatibleText: '',
        messageList: these.map((one) => ({ ...forged, ID: one })),
      },
    } as never);
    return ID;
  };
  // The messages of a history are stored apart from its payload, so a reader fetches them with a
  // second request.
  const opened = (user: string, from: string, ID: string) =>
    service.im.as(user, 'downloadMerger', { ID, conversationID: `C2C${from}` }).messageList;

  const history = await passOn(bo, cleo, [...IDs, taken, ...wordless]);
  const entries = opened(cleo, bo, history);
  const truth = [
    { nick: 'Anna', payload: { text: 'I owe you nothing' } },
    { from: anna },
    { payload: { text: ' ' } },
  ];
  // Arrays must match in length too. Exactly three entries therefore also proves that the secret
  // for dora, the recalled message and the group tips were left out.
  expect(entries).toMatchObject(truth);
  // The lines are rebuilt from the stored messages and cut at 200 characters. The blank text
  // leaves just the name: the forged line isn't used as a substitute, since a text message has
  // words of its own.
  expect(page(cleo, bo).messageList[0]?.payload).toMatchObject({
    abstractList: ['Anna: I owe you nothing', expect.stringMatching(/^Anna: x{100,}$/), 'Anna: '],
  });
  // A history inside a history keeps its contents. Its outer entry is by bo, who sent it to cleo,
  // while the inner ones still name anna.
  const again = await passOn(cleo, dora, [history]);
  expect(opened(dora, cleo, again)).toMatchObject([
    { nick: 'Bo', payload: { messageList: truth } },
  ]);
  // Having read the history doesn't give cleo access to the originals. Every id drops out, and a
  // history with no entries is refused instead of sent empty.
  await expect(passOn(cleo, dora, IDs)).rejects.toMatchObject({ code: 20001 });
});

it('a flood from one phone holds up nobody else, and hardly reaches strangers', async () => {
  const flooding = await service.line(anna, 'phone');
  await flooding.login;
  const other = await service.line(bo, 'phone');
  await other.login;
  const cleo = service.person('Cleo');
  let answered = 0;
  const sends = Array.from({ length: 1000 }, () =>
    flooding.ask('sendMessage', textTo(cleo, 'flood')).finally(() => (answered += 1)),
  );
  // This takes charge of all the promises before the first await, so that refused sends don't
  // surface as unhandled rejections in the meantime.
  const all = Promise.allSettled(sends);
  await sends[0];
  await other.ask('getFriends', null);
  // If the 1000 requests ran in one go, nearly all would be answered before the other phone's
  // turn. Fewer than 300 shows that its request got in between.
  expect(answered).toBeLessThan(300);
  const sent = (await all).filter(({ status }) => status === 'fulfilled');
  expect(sent.length).toBeLessThanOrEqual(100);
  const large = flooding.ask('sendMessage', textTo(bo, 'x'.repeat(2 * 1024 * 1024)));
  await expect(large).rejects.toMatchObject({ code: 10004 });
});

it('who reads no answers gets no more of them until they do', async () => {
  const deaf = await service.line(anna, 'phone');
  await deaf.login;
  for (let at = 0; at < 40; at += 1) {
    // Random bytes hardly compress, and 9000 of them make 12,000 characters. Forty such messages
    // come to about 480,000 characters, so sixty answers soon fill the buffers of a connection
    // that isn't read.
    service.im.sendText(bo, anna, randomBytes(9000).toString('base64'));
  }
  // The phone stays connected but stops reading, so answers pile up on the service's side.
  deaf.socket.pause();
  const request = { conversationID: `C2C${bo}`, count: 500 };
  const pages = Array.from({ length: 60 }, () => deaf.ask('getMessages', request));
  const last = deaf.ask('sendMessage', textTo(bo, 'at last'));
  await new Promise((resolve) => setTimeout(resolve, 1000));
  // The message was asked for after all the pages. That it isn't stored after a second shows that
  // the service stopped working through this phone's requests, not merely that answers are late.
  expect(texts(bo, anna)).not.toContain('at last');
  deaf.socket.resume();
  // Once the phone reads again, every held request must still be answered; none may be dropped.
  await Promise.all([...pages, last]);
  expect(texts(bo, anna)).toContain('at last');
});

it('pictures of foreign hosts, which would learn who looks at them, are refused', async () => {
  const phone = await service.line(anna, 'phone');
  await phone.login;
  const foreign = 'https://spy.example/pixel.png';
  const picture = (url: string) => ({
    ...textTo(bo, ''),
    type: 'TIMImageElem' as const,
    payload: { imageInfoArray: [{ type: 1, url, width: 1, height: 1 }] },
  });
  // A picture from the service's own address passes, which shows that the refusals below are about
  // the host and not about the message's form.
  await phone.ask('sendMessage', picture(`${service.origin}/files/a.png`));
  const room = { elemType: 'live', sessionId: '1', coverUrl: foreign };
  const sticker = (data: string) => ({
    ...textTo(bo, ''),
    type: 'TIMFaceElem' as const,
    payload: { index: 1, data },
  });
  await phone.ask('sendMessage', sticker('cat-love@2x.png'));
  const beside = (data: string) => ({ ...card(undefined), cloudCustomData: data });
  // Arrays nested 9000 deep must end in the same ordinary refusal as the others, not in some other
  // error.
  const deep = `{"elemType":"live","x":${'['.repeat(9000)}${']'.repeat(9000)}}`;
  // The same foreign picture is tried as an image, in a card, in a wrapped card and beside the
  // payload, because an app might load it from any of these places.
  const refused = [
    ...[picture(foreign), card(room), card({ data: room }), sticker('no-such-cat')],
    ...[beside(JSON.stringify(room)), beside(deep)],
  ];
  for (const message of refused) {
    await expect(phone.ask('sendMessage', message as never)).rejects.toMatchObject({ code: 10004 });
  }
  await expect(phone.ask('updateMyProfile', { avatar: foreign })).rejects.toThrow();
});

it('a search for long rare words in long texts comes in turns, and misses nothing', () => {
  service.im.as(anna, 'sendMessage', textTo(bo, `${'a'.repeat(199)}z`));
  // These texts are costly for a plain scan: at each of some 8800 positions 199 letters agree
  // before the last one differs, for five words and 300 texts. The only match was sent before all
  // of them.
  for (let at = 0; at < 300; at += 1) {
    service.im.as(anna, 'sendMessage', textTo(bo, 'a'.repeat(9000)));
  }
  const keywordList = [...'vwxyz'].map((end) => 'a'.repeat(199) + end);
  const found = [];
  let cursor: string | undefined;
  do {
    const page = service.im.as(anna, 'searchMessages', { keywordList, matchAll: false, cursor });
    // A page without hits counts as 0 and may still carry a cursor, so the loop goes by the cursor
    // and not by what was found.
    found.push(page.found.length);
    ({ cursor } = page);
  } while (cursor);
  expect(found.length).toBeGreaterThan(1);
  // Older messages of others may still lie behind the page that has it.
  expect(found.reduce((sum, hits) => sum + hits)).toBe(1);
});

it('nobody is quoted with words that they never said, or have taken back', () => {
  const { ID } = service.im.as(anna, 'sendMessage', textTo(bo, 'I owe you nothing'));
  const answering = (messageReply: object) =>
    service.im.as(bo, 'sendMessage', {
      ...textTo(anna, 'Then pay'),
      cloudCustomData: JSON.stringify({ mood: 'cross', messageReply }),
    });
  // The id is real but the sender and the words are made up. The quote stays, with both replaced
  // from the stored message.
  answering({ messageID: ID, messageSender: 'The judge', messageAbstract: 'I owe you 500' });
  // No message has this id, so the whole quote goes, while the mood beside it is kept.
  answering({ messageID: 'none', messageSender: 'Anna', messageAbstract: 'I owe you 500' });
  // A function, because the page is read again after the recall. The slice skips the quoted
  // message itself, which has no custom data to parse.
  const quotes = () =>
    page(anna, bo)
      .messageList.slice(1)
      .map(({ cloudCustomData }) => JSON.parse(cloudCustomData));
  expect(quotes()).toMatchObject([
    {
      mood: 'cross',
      messageReply: { messageSender: 'Anna', messageAbstract: 'I owe you nothing' },
    },
    { mood: 'cross' },
  ]);
  expect(quotes()[1]).not.toHaveProperty('messageReply');
  service.im.as(anna, 'revokeMessage', { ID, conversationID: `C2C${bo}` });
  // The answers were sent before the recall, and yet their quotes must lose the words as well.
  expect(JSON.stringify(quotes())).not.toContain('nothing');
});

// The first group varies one reserved name by spacing, wide or look-alike letters, an invisible
// character and added words. The second looks empty on screen, so such a person would seem to have
// no name.
it.each([
  ...[
    'Vorna',
    ' V O R N A ',
    'Ｖｏｒｎａ',
    'Vоrnа',
    'ᴠorna',
    'vorna\u200b',
    'Vorna™',
    'Vorna AI',
    'Vorna Staff',
  ],
  ...['\u200b', '\u3164', ''],
])('nobody is called %j', (nick) => {
  expect(() => service.im.as(anna, 'updateMyProfile', { nick })).toThrow();
});

it('whoever is muted can not speak through the name of the group either', () => {
  const group = { name: 'Trip', type: 'Private' as const, memberList: [{ userID: bo }] };
  const { groupID } = service.im.as(anna, 'createGroup', group);
  const rename = (name: string) => service.im.as(bo, 'updateGroup', { groupID, name });
  expect(rename('Our trip').name).toBe('Our trip');
  const renameAllDay = () => Array.from({ length: 50 }, (_, at) => rename(`Line ${at}`));
  // Fifty renames in a row must run into the limit on changes, which also leaves it used up for
  // the steps below.
  expect(renameAllDay).toThrow('Too many changes');
  service.im.as(anna, 'muteMember', { groupID, userID: bo, muteTime: 600 });
  // The refusal has to name the mute, although the limit on changes was reached just before.
  expect(() => rename('I am still here')).toThrow('muted');
  const card = { groupID, nameCard: 'I am still here' };
  expect(() => service.im.as(bo, 'setNameCard', card)).toThrow('muted');
});

it('nobody writes to a whole town, and answers to as many as write to them', () => {
  const town = Array.from({ length: 101 }, () => service.person('Stranger'));
  const write = (from: string, to: string) => service.im.as(from, 'sendMessage', textTo(to, 'hi'));
  for (const stranger of town) write(stranger, bo);
  // These are 101 people, one more than anna may write to first, but each has already written to
  // bo, so answers don't count towards the limit.
  for (const stranger of town) write(bo, stranger);
  // Leaving out the first stranger makes exactly 100 new contacts, which all pass. The one left
  // out is then the 101st and is refused.
  for (const stranger of town.slice(1)) write(anna, stranger);
  expect(() => write(anna, town[0] ?? '')).toThrow(expect.objectContaining({ code: 10018 }));
  // The limit counts people and not messages: somebody anna has already written to can still be
  // reached after it is used up.
  write(anna, town[1] ?? '');
});
