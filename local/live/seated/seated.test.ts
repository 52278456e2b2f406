/*
 * Exercises the live room service from outside, over real WebSockets: test accounts log in, call
 * operations by name and compare the answers, events and pushed state that reach them. One set of
 * services is started before the tests and shared by them, so each test makes its own accounts,
 * and a live's id follows from its host's account. A phone gathers what it is sent in the
 * background, while a call resolves with the answer that bears its id. What a call causes at
 * another phone may arrive later, so such checks mostly retry with `vi.waitFor`.
 */
import { SignalResponse } from '@livekit/protocol';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { Account } from '@/local/accounts/accounts';
import { startTestServices } from '@/local/testServices';

/**
 * A missing `code` counts as success, see `codeOf`. An answer may hold more than these fields,
 * such as the `message` that one test compares.
 */
type Answer = { code?: number; result?: unknown };
type Ticket = { wsUrl: string; token: string };
/**
 * One socket carries several kinds of frame, so each field is optional, and the field that is
 * present decides where the message handler files it.
 */
type Frame = {
  id?: number;
  store?: string;
  event?: string;
  payload?: object;
  lines?: object[];
  media?: Ticket[];
};

/**
 * Set only once `beforeAll` has run, so it may be read inside tests and helpers, but not while the
 * module loads or in the table of `it.each`.
 */
let services: Awaited<ReturnType<typeof startTestServices>>;
beforeAll(async () => void (services = await startTestServices()));
afterAll(() => services.end());
/**
 * Sockets that the current test has opened. Whoever opens one adds it here, or it outlives the
 * test.
 */
const open: WebSocket[] = [];
afterEach(() => {
  // A test that fails between faking timers and restoring them would otherwise leave the fake ones
  // to the next test.
  vi.useRealTimers();
  // `splice(0)` empties the list as it hands the sockets over, so none is ended twice. `terminate`
  // doesn't wait for a closing handshake.
  open.splice(0).forEach((socket) => socket.terminate());
});

/** A phone's connection to the rooms: it calls operations, and keeps the latest of each state that it is sent. */
async function phoneOf(account: Account) {
  const { context, settings } = services;
  const socket = new WebSocket(`${settings.apiOrigin.replace('http', 'ws')}/live-rooms`);
  open.push(socket);
  // Entries stay after their answer has come, because the size of the map yields the next id.
  // Deleting them would give an id out twice.
  const answers = new Map<number, (answer: Answer) => void>();
  // State by store name. A frame is merged one level deep: fields it names replace the old ones
  // whole, lists included, and fields it leaves out keep their last value.
  const known: Record<string, Record<string, unknown>> = {};
  // Each event is its name, a space and its payload as JSON, so an empty payload reads
  // "onKickedOffSeat {}". Comparisons therefore depend on the order of the payload's keys.
  const events: string[] = [];
  const lines: object[] = [];
  const tickets: Ticket[] = [];
  // Attached before the socket opens, so that no early frame is missed.
  socket.on('message', (data: Buffer) => {
    const frame = JSON.parse(String(data)) as Frame & Answer & { state?: object };
    // The id is looked at first, so an answer never lands among events or state. An id that nobody
    // waits for is dropped.
    if (frame.id !== undefined) answers.get(frame.id)?.(frame);
    else if (frame.event) events.push(`${frame.event} ${JSON.stringify(frame.payload)}`);
    else if (frame.lines) lines.push(...frame.lines);
    else if (frame.media) tickets.push(...frame.media);
    else if (frame.store) known[frame.store] = { ...known[frame.store], ...frame.state };
  });
  // `ws` throws when something is sent while the socket is still connecting.
  await new Promise((resolve) => socket.on('open', resolve));
  // Resolves for refusals too and never rejects, so callers have to look at the code. Without an
  // answer it stays pending until the test times out. An undefined `key` is left out of the JSON.
  const ask = (call: string, request: object = {}, key?: string) =>
    new Promise<Answer>((resolve) => {
      // Counts from 1: the login below takes 1, and the first call of a test takes 2.
      const id = answers.size + 1;
      answers.set(id, resolve);
      socket.send(JSON.stringify({ id, call, request, key }));
    });
  const { sdkAppId, userId, userSig } = context.im.issueUserSig(account.imUserId);
  const credentials = { sdkAppID: sdkAppId, userID: userId, userSig };
  // The answer isn't checked here, so a refused login shows only in what a test calls next.
  await ask('login', credentials);
  const codeOf = async (api: string, params?: object) => (await ask(api, params)).code ?? 0;
  return {
    id: userId,
    liveID: `live_${userId}`,
    socket,
    ask,
    codeOf,
    known,
    events,
    lines,
    tickets,
  };
}
/**
 * Passed straight to `map`, as is `phoneOf`, which also hands over the index and the array. A
 * second parameter added to either would receive the index.
 */
const person = (name: string) => services.context.accounts.create({ name });
/**
 * Takes the id from the object it is given, so a test can try to open another host's live by
 * passing a phone with its `liveID` replaced.
 */
const goLive = (phone: Awaited<ReturnType<typeof phoneOf>>) =>
  phone.codeOf('createLive', { liveInfo: { liveID: phone.liveID, liveName: 'Harbour' } });
/**
 * Name, camera status and camera permission of each seat, from the state last pushed. It throws
 * before the first such state, which `vi.waitFor` treats as a reason to retry. It also needs a
 * person on each seat, so it doesn't suit rooms with locked ones.
 */
const seatsOf = ({ known }: { known: Record<string, Record<string, unknown>> }) =>
  (known.LiveSeatStore?.seatList as { userInfo: Record<string, unknown> }[]).map(({ userInfo }) => [
    userInfo.userName,
    userInfo.cameraStatus,
    userInfo.allowOpenCamera,
  ]);

it('brings a viewer on a seat and off it, as the host and nobody else decides', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  expect(await goLive(maya!)).toBe(0);
  // The same call under a live id that belongs to someone else.
  expect(await goLive({ ...tom!, liveID: maya!.liveID })).not.toBe(0);
  for (const viewer of [leo!, tom!]) {
    expect(await viewer.codeOf('joinLive', { liveID: maya!.liveID })).toBe(0);
  }
  await leo!.ask('applyForSeat', { seatIndex: -1, timeout: 30 });
  await vi.waitFor(() =>
    expect(maya!.known.CoGuestStore?.applicants).toMatchObject([{ userName: 'Leo' }]),
  );
  // The field is absent at a viewer, not merely empty: applications are shown to the host alone.
  expect(tom!.known.CoGuestStore).not.toHaveProperty('applicants');
  expect(await tom!.codeOf('acceptApplication', { userID: leo!.id })).not.toBe(0);
  expect(await maya!.codeOf('acceptApplication', { userID: leo!.id })).toBe(0);
  // The camera status goes from 0 to 1 only through this report. The host hasn't reported anything
  // and stays at 0.
  await leo!.ask('reportDevices', { isCameraOn: true, isMicrophoneOn: true });
  await vi.waitFor(() =>
    expect(seatsOf(tom!)).toEqual([
      ['Maya', 0, true],
      ['Leo', 1, true],
    ]),
  );
  await maya!.ask('closeRemoteCamera', { userID: leo!.id });
  // The phone claims again that its camera is on. The status has to stay 0 and the permission
  // false, so a report can't undo what the host has closed.
  await leo!.ask('reportDevices', { isCameraOn: true, isMicrophoneOn: true });
  await vi.waitFor(() => expect(seatsOf(tom!)[1]).toEqual(['Leo', 0, false]));
  await maya!.ask('kickUserOutOfSeat', { userID: leo!.id });
  await vi.waitFor(() => expect(seatsOf(tom!)).toHaveLength(1));
  // The whole list is compared, so an additional event or another order fails as well.
  await vi.waitFor(() =>
    expect(leo!.events).toEqual([
      'onGuestApplicationResponded {"isAccept":true}',
      'onLocalCameraClosedByAdmin {}',
      'onKickedOffSeat {}',
    ]),
  );
});

it('lets nobody ask hosts for a seat or a visit who is blocked by them', async () => {
  const [maya, leo] = await Promise.all(['Maya', 'Leo'].map(person).map(phoneOf));
  await goLive(maya!);
  // Set directly in the messaging service, with no call over the socket, and before the guest
  // joins. Being blocked doesn't need to keep them from watching for this test to work.
  services.context.im.as(maya!.id, 'block', { userIDList: [leo!.id] });
  await leo!.ask('joinLive', { liveID: maya!.liveID });
  const seat = await leo!.codeOf('applyForSeat');
  await leo!.ask('leaveLive');
  // Only someone with a live of their own can ask for a visit, so the guest leaves the room and
  // opens one first.
  await goLive(leo!);
  const visit = await leo!.codeOf('requestHostConnection', { targetHostLiveID: maya!.liveID });
  expect([seat, visit]).toEqual([100_014, 100_014]);
});

it('takes camera and microphone also from a ticket that was given out on a seat', async () => {
  const [maya, leo] = await Promise.all(['Maya', 'Leo'].map(person).map(phoneOf));
  await goLive(maya!);
  await leo!.ask('joinLive', { liveID: maya!.liveID });
  await leo!.ask('applyForSeat');
  await maya!.ask('acceptApplication', { userID: leo!.id });
  await leo!.ask('admit');
  // The second ticket is the one handed out while the guest was seated, and the one used below.
  await vi.waitFor(() => expect(leo!.tickets).toHaveLength(2));
  // The seat is lost before the ticket is used, so the rights seen afterwards can't be a leftover
  // of an earlier connection.
  await maya!.ask('kickUserOutOfSeat', { userID: leo!.id });

  const { wsUrl = '', token } = leo!.tickets[1] ?? {};
  const line = new WebSocket(`${wsUrl}/rtc?access_token=${token}`);
  open.push(line);
  const told: object[] = [];
  // The media server speaks binary protobuf. Only messages of the case "update" list participants
  // with their permissions; the others are skipped.
  line.on('message', (data: Buffer) => {
    const { message } = SignalResponse.fromBinary(data);
    if (message.case === 'update') told.push(...message.value.participants);
  });
  const permission = { canPublish: false, canSubscribe: true };
  // The last entry counts, since earlier updates may still show other rights. Watching remains
  // allowed, publishing doesn't.
  await vi.waitFor(() => expect(told.at(-1)).toMatchObject({ identity: leo!.id, permission }));
});

it('keeps out who was removed, silences who was muted, and counts what is left', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  await goLive(maya!);
  for (const viewer of [leo!, tom!]) await viewer.ask('joinLive', { liveID: maya!.liveID });
  // Two things are checked at once: the text arrives without its outer spaces, and the sender is
  // the person who is logged in, although the request names somebody else.
  expect(await leo!.codeOf('sendTextMessage', { text: ' Ahoy ', userID: tom!.id })).toBe(0);
  await vi.waitFor(() =>
    expect(tom!.lines).toMatchObject([{ textContent: 'Ahoy', sender: { userName: 'Leo' } }]),
  );
  await maya!.ask('disableSendMessage', { userID: leo!.id, isDisable: true });
  expect(await leo!.codeOf('sendTextMessage', { text: 'Again' })).not.toBe(0);
  expect(await leo!.codeOf('kickUserOutOfRoom', { userID: tom!.id })).not.toBe(0);
  await maya!.ask('kickUserOutOfRoom', { userID: tom!.id });
  await vi.waitFor(() => expect(tom!.events).toEqual(['onKickedOutOfLive {}']));
  expect(await tom!.codeOf('joinLive', { liveID: maya!.liveID })).not.toBe(0);
  await leo!.ask('sendLike', { count: 7 });
  expect(await maya!.codeOf('endLive')).toBe(0);
  // Both viewers count, even the one removed, but not the host. The refused second message is left
  // out, which leaves 1, and a single call brought all 7 likes. Nothing waits here, so the summary
  // has to arrive before the answer to `endLive`.
  expect(maya!.known.LiveSummaryStore?.summaryData).toMatchObject({
    totalViewers: 2,
    totalMessageSent: 1,
    totalLikesReceived: 7,
  });
  await vi.waitFor(() => expect(leo!.events.at(-1)).toBe('onLiveEnded {"reason":1}'));
  // Ending a live that is already over succeeds too, so a repeated call does no harm.
  expect(await maya!.codeOf('endLive')).toBe(0);
});

it('tells everybody of a gift in their language, and counts its coins and senders', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  await goLive(maya!);
  for (const viewer of [leo!, tom!]) await viewer.ask('joinLive', { liveID: maya!.liveID });
  // The language belongs to the phone that sets it: the host reads the Chinese name of the same
  // gift that the viewer sees as "Rose".
  await maya!.ask('setLanguage', { language: 'zh-Hans' });
  await tom!.ask('refreshUsableGifts');
  const [kind] = tom!.known.GiftStore!.usableGifts as { giftList: { coins: number }[] }[];
  expect(kind!.giftList[1]).toMatchObject({ giftID: 'rose', name: 'Rose', coins: 5 });

  expect(await leo!.codeOf('sendGift', { giftID: 'rose', count: 2 })).toBe(0);
  expect(await leo!.codeOf('sendGift', { giftID: 'boat', count: 1 })).toBe(0);
  // A phone asks again where its line broke before the answer.
  for (const key of ['a', 'a']) await tom!.ask('sendGift', { giftID: 'rose', count: 1 }, key);
  // Two roses in one call, the boat, and one rose from the second sender make three events. The
  // repeated call with the same key adds no fourth.
  await vi.waitFor(() => expect(maya!.events).toHaveLength(3));
  expect(maya!.events[0]).toMatch(/^onReceiveGift .*"name":"玫瑰".*"userName":"Leo".*"count":2/);
  expect(tom!.events[0]).toContain('"name":"Rose"');
  await maya!.ask('endLive');
  // 10 coins for two roses, 520 for the boat and 5 for the other sender's rose make 535. Had the
  // repeated key been charged again, it would be 540.
  const summary = { totalGiftCoins: 2 * 5 + 520 + 5, totalGiftUniqueSenders: 2 };
  expect(maya!.known.LiveSummaryStore?.summaryData).toMatchObject(summary);
});

it('takes no gift from the host, whom they silence or block, who is muted, or who has left', async () => {
  // Kept apart from the phones, because the mute below needs the account's own id, while a phone's
  // `id` is the one used for messaging.
  const accounts = ['Maya', 'Leo', 'Tom', 'Ada', 'Bea'].map(person);
  const [maya, leo, tom, ada, bea] = await Promise.all(accounts.map(phoneOf));
  await goLive(maya!);
  const viewers = [leo!, tom!, ada!, bea!];
  for (const viewer of viewers) await viewer.ask('joinLive', { liveID: maya!.liveID });
  await maya!.ask('disableSendMessage', { userID: leo!.id, isDisable: true });
  services.context.im.as(maya!.id, 'block', { userIDList: [tom!.id] });
  services.context.accounts.update(accounts[3]!.id, { mutedUntil: Date.now() + 60_000 });
  await bea!.ask('leaveLive');
  const rose = { giftID: 'rose', count: 1 };
  // The order matters: host, silenced, blocked, muted everywhere, gone. `Promise.all` keeps it, so
  // each code below stands at the place of its giver.
  const givers = [maya!, ...viewers];
  const codes = await Promise.all(givers.map((giver) => giver.codeOf('sendGift', rose)));
  expect(codes).toEqual([100_022, 100_009, 100_014, 100_013, 100_004]);
  // None of the refused gifts may reach the room.
  expect(maya!.events).toEqual([]);
});

it('lets one viewer fill no room with lines and gifts, nor ask again as soon as they are declined', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  await goLive(maya!);
  for (const viewer of [leo!, tom!]) await viewer.ask('joinLive', { liveID: maya!.liveID });
  const codes: number[] = [];
  for (let at = 0; at < 8; at += 1) {
    codes.push(await leo!.codeOf('sendTextMessage', { text: 'x'.repeat(500) }));
    codes.push(await leo!.codeOf('sendGift', { giftID: 'rose', count: 1 }));
  }
  // Of 16 calls, eight lines and eight gifts, ten get through in total. Which ones they are is
  // left open.
  expect(codes.filter((code) => code === 0)).toHaveLength(10);
  // Another viewer can still give, so the limit holds for each sender and not for the room.
  expect(await tom!.codeOf('sendGift', { giftID: 'rose', count: 1 })).toBe(0);

  await leo!.ask('applyForSeat');
  await maya!.ask('rejectApplication', { userID: leo!.id });
  expect([await leo!.codeOf('applyForSeat'), await tom!.codeOf('applyForSeat')]).toEqual([
    100_023, 0,
  ]);
  // Read before the clock is replaced. The service runs in the same process, so moving
  // `performance.now` on by 31 seconds spares the test the real wait.
  const now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockReturnValue(now + 31_000);
  expect(await leo!.codeOf('applyForSeat')).toBe(0);
  clock.mockRestore();
});

it('lets nobody speak who is muted everywhere', async () => {
  const [host, guest] = ['Maya', 'Leo'].map(person);
  const [maya, leo] = await Promise.all([host!, guest!].map(phoneOf));
  await goLive(maya!);
  await leo!.ask('joinLive', { liveID: maya!.liveID });
  await leo!.ask('applyForSeat');
  await maya!.ask('acceptApplication', { userID: leo!.id });
  await vi.waitFor(() => expect(seatsOf(maya!)).toHaveLength(2));
  // Changes the account itself and calls no operation of the room, which has to notice the mute on
  // its own.
  const mute = ({ id }: Account) =>
    services.context.accounts.update(id, { mutedUntil: Date.now() + 60_000 });
  mute(guest!);
  await vi.waitFor(() => expect(seatsOf(maya!)).toHaveLength(1));
  expect(await leo!.codeOf('applyForSeat')).not.toBe(0);
  expect(await goLive(leo!)).not.toBe(0);
  // Muting the host ends the whole live, with reason 2, where a host's own `endLive` gives 1.
  mute(host!);
  await vi.waitFor(() => expect(leo!.events.at(-1)).toBe('onLiveEnded {"reason":2}'));
});

it('opens a private room to those alone who name its code', async () => {
  const accounts = ['Maya', 'Leo'].map(person);
  const [maya, leo] = await Promise.all(accounts.map(phoneOf));
  // Calls the HTTP interface as the given account, but always about the first host's room. Without
  // a code it sends no body and doesn't announce JSON.
  const call = async (account: Account, method: string, path = '', accessCode?: string) => {
    const token = services.context.gate.signIn(account).access_token;
    const url = `${services.settings.apiOrigin}/api/live/rooms/${maya!.liveID}/access${path}`;
    const headers = { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' };
    const body = accessCode && JSON.stringify({ accessCode });
    const response = await fetch(url, {
      method,
      headers: body ? headers : { ...headers, 'Content-Type': 'text/plain' },
      body,
    });
    return ((await response.json()) as { data: unknown }).data;
  };
  const [host, guest] = accounts;
  // A guest tries to set a code on a room that isn't theirs. The answer is ignored, as the next
  // request shows that nothing has changed.
  await call(guest!, 'PUT', '', 'mine now');
  expect(await call(guest!, 'GET')).toEqual({ required: false });
  await call(host!, 'PUT', '', 'lantern');
  // A second tap neither opens the door nor walls it up.
  for (let tap = 0; tap < 3; tap += 1) await goLive(maya!);
  expect(await leo!.codeOf('joinLive', { liveID: maya!.liveID })).not.toBe(0);
  expect(await call(guest!, 'POST', '/verify', 'candle')).toEqual({ verified: false });
  expect(await leo!.codeOf('joinLive', { liveID: maya!.liveID })).not.toBe(0);
  // Verified over HTTP and used over the socket, so the service has to remember the person, not
  // the connection.
  expect(await call(guest!, 'POST', '/verify', 'lantern')).toEqual({ verified: true });
  expect(await leo!.codeOf('joinLive', { liveID: maya!.liveID })).toBe(0);
  await maya!.ask('endLive');
  // The code ends with the live.
  expect(await call(guest!, 'GET')).toEqual({ required: false });
});

it('keeps a line for the person who opened it', async () => {
  const [maya, leo] = await Promise.all(['Maya', 'Leo'].map(person).map(phoneOf));
  // Genuine credentials of another account, so a refusal can only come from the line already
  // having its person.
  const { sdkAppId, userId, userSig } = services.context.im.issueUserSig(leo!.id);
  const another = { sdkAppID: sdkAppId, userID: userId, userSig };
  expect(await maya!.codeOf('login', another)).not.toBe(0);
  // After the refusal the line still acts for the first person, who opens their own live.
  expect(await goLive(maya!)).toBe(0);
  expect(await leo!.codeOf('joinLive', { liveID: maya!.liveID })).toBe(0);
});

it('brings nobody to a host who has blocked them, through the room of a third one either', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  for (const host of [maya, leo, tom]) await goLive(host!);
  services.context.im.as(maya!.id, 'block', { userIDList: [leo!.id] });
  const answers = [];
  // The order matters: the host who blocked is linked to the third room first. The blocked one is
  // then refused, although the room they answer belongs to someone who hasn't blocked them.
  for (const guest of [maya, leo]) {
    await tom!.ask('requestHostConnection', { targetHostLiveID: guest!.liveID });
    answers.push(await guest!.codeOf('acceptHostConnection', { fromHostLiveID: tom!.liveID }));
  }
  expect(answers).toEqual([0, 100_006]);
});

it('links no room in which a guest has sat down since it was asked', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  await goLive(maya!);
  await goLive(leo!);
  await tom!.ask('joinLive', { liveID: leo!.liveID });
  await maya!.ask('requestHostConnection', { targetHostLiveID: leo!.liveID });
  // The request was made while the room had no guest, so the rule has to be checked again on
  // acceptance.
  await tom!.ask('applyForSeat');
  expect(await leo!.codeOf('acceptApplication', { userID: tom!.id })).toBe(0);
  expect(await leo!.codeOf('acceptHostConnection', { fromHostLiveID: maya!.liveID })).not.toBe(0);
  // The asking host hears of the failure as a rejection and isn't left waiting.
  await vi.waitFor(() => expect(maya!.events).toEqual(['onCoHostRequestRejected {}']));
});

it('brings no more than four rooms together, whichever of their hosts ask more at once', async () => {
  const names = ['Maya', 'Leo', 'Tom', 'Ada', 'Bea'];
  const hosts = await Promise.all(names.map(person).map(phoneOf));
  for (const host of hosts) await goLive(host);
  const [maya, leo, tom, ada, bea] = hosts;
  const ask = (from: typeof maya, to: typeof maya) =>
    from!.codeOf('requestHostConnection', { targetHostLiveID: to!.liveID });
  const accept = (host: typeof maya, from: typeof maya) =>
    host!.codeOf('acceptHostConnection', { fromHostLiveID: from!.liveID });
  // One after the other, so that three rooms are linked before the next step.
  for (const guest of [leo, tom]) await ask(maya, guest).then(() => accept(guest, maya));
  // With three rooms linked, either request alone would make four, so both are admitted. The limit
  // is enforced on acceptance: the first makes four, the second would make five and is refused.
  expect([await ask(maya, ada), await ask(leo, bea)]).toEqual([0, 0]);
  expect(await accept(ada, maya)).toBe(0);
  expect(await accept(bea, leo)).not.toBe(0);
});

/**
 * Reads the answer itself instead of pushed state, so nothing has to be waited for.
 */
async function runningNow(phone: Awaited<ReturnType<typeof phoneOf>>) {
  const { result } = await phone.ask('fetchLiveList');
  return (result as { liveList: { liveID: string }[] }).liveList.map(({ liveID }) => liveID);
}

it('links two rooms until a host leaves, and ends the live of one who has gone silent', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  await goLive(maya!);
  await goLive(leo!);
  await tom!.ask('joinLive', { liveID: maya!.liveID });
  await maya!.ask('requestHostConnection', { targetHostLiveID: leo!.liveID, timeout: 30 });
  await vi.waitFor(() => expect(leo!.events[0]).toContain('onCoHostRequestReceived'));
  await leo!.ask('acceptHostConnection', { fromHostLiveID: maya!.liveID });
  await vi.waitFor(() => expect(seatsOf(tom!).map(([name]) => name)).toEqual(['Maya', 'Leo']));

  // Faked before the connection breaks, so that the timeout which the service then starts is a
  // fake one. `setImmediate` stays real, as the loop below needs it to let the sockets work.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  leo!.socket.terminate();
  // Until the service has noticed.
  for (let turn = 0; turn < 50; turn += 1) await new Promise((resolve) => setImmediate(resolve));
  vi.advanceTimersByTime(44_000);
  // Checked without `vi.waitFor`, which would itself move the fake clock on at each retry.
  expect(await runningNow(tom!)).toContain(leo!.liveID);
  expect(tom!.known.LiveSeatStore?.seatList).toMatchObject([
    { userInfo: { userName: 'Maya', isAway: false } },
    { userInfo: { userName: 'Leo', isAway: true } },
  ]);
  // Now 46 seconds in all: the live outlasts 44 seconds of silence, but not 46.
  vi.advanceTimersByTime(2000);
  vi.useRealTimers();
  expect(await runningNow(tom!)).not.toContain(leo!.liveID);
  expect(await runningNow(tom!)).toContain(maya!.liveID);
});

/** A host, an administrator, a guest on the first seat, and a viewer. */
async function fullRoom() {
  const phones = await Promise.all(['Maya', 'Ada', 'Leo', 'Tom'].map(person).map(phoneOf));
  // `Promise.all` over a mapped array gives a plain array, so the cast names its four places and
  // spares the tests a `!` on each.
  const [host, administrator, guest, viewer] = phones as [Phone, Phone, Phone, Phone];
  await goLive(host);
  for (const one of [administrator, guest, viewer]) {
    await one.ask('joinLive', { liveID: host.liveID });
  }
  await host.ask('setAdministrator', { userID: administrator.id });
  await guest.ask('applyForSeat');
  await host.ask('acceptApplication', { userID: guest.id });
  return { host, administrator, guest, viewer };
}
type Phone = Awaited<ReturnType<typeof phoneOf>>;
/**
 * The table below names people by role, since their ids exist only once a room has been set up.
 */
type Who = keyof Awaited<ReturnType<typeof fullRoom>>;

// Each row gets a room of its own. `administrator` says whether the call has to succeed for one.
it.each<[string, object, { about?: Who; administrator: boolean }]>([
  ['lockSeat', { seatIndex: 5 }, { administrator: true }],
  ['unlockSeat', { seatIndex: 5 }, { administrator: true }],
  ['moveUserToSeat', { fromSeatIndex: 1, toSeatIndex: 3 }, { administrator: true }],
  ['takeSeat', { seatIndex: 4 }, { administrator: true }],
  ['closeRemoteMicrophone', {}, { about: 'guest', administrator: true }],
  ['kickUserOutOfSeat', {}, { about: 'guest', administrator: true }],
  ['disableSendMessage', { isDisable: true }, { about: 'viewer', administrator: true }],
  ['kickUserOutOfRoom', {}, { about: 'viewer', administrator: true }],
  ['kickUserOutOfRoom', {}, { about: 'host', administrator: false }],
  ['setAdministrator', {}, { about: 'viewer', administrator: false }],
  ['inviteToSeat', {}, { about: 'viewer', administrator: false }],
  ['updateLiveInfo', { liveName: 'Mine' }, { administrator: false }],
])('%s %j is for those who rule a room: %j', async (api, params, { about, administrator }) => {
  const people = await fullRoom();
  // Spreading `undefined` adds nothing, so rows without `about` send no `userID`.
  const given = { ...params, ...(about && { userID: people[about].id }) };
  // The viewer goes first, because the administrator's call may remove them from the room.
  expect(await people.viewer.codeOf(api, given)).toBe(100_005);
  expect((await people.administrator.codeOf(api, given)) === 0).toBe(administrator);
  await people.host.ask('revokeAdministrator', { userID: people.administrator.id });
  // The code is left open: `takeSeat`, for one, looks for a free seat before it looks at rights,
  // so the refusal needn't be the viewer's.
  expect(await people.administrator.codeOf(api, given)).not.toBe(0);
});

it('seats guests where there is room, also those whom the host has invited', async () => {
  const { host, administrator, guest, viewer } = await fullRoom();
  const places = () =>
    (
      host.known.LiveSeatStore?.seatList as { index: number; userInfo?: { userName: string } }[]
    ).map(({ index, userInfo }) => `${index} ${userInfo?.userName ?? 'locked'}`);
  await host.ask('lockSeat', { seatIndex: 2 });
  expect(await guest.codeOf('takeSeat', { seatIndex: 2 })).not.toBe(0);
  // Their own seat counts as taken, so moving to where one already sits is refused as well.
  expect(await guest.codeOf('takeSeat', { seatIndex: 1 })).not.toBe(0);
  await guest.ask('takeSeat', { seatIndex: 3 });
  await host.ask('inviteToSeat', { userID: viewer.id });
  await host.ask('cancelInvitation', { inviteeID: viewer.id });
  expect(await viewer.codeOf('acceptInvitation', { inviterID: host.id })).not.toBe(0);
  // An application and an invitation are open at once. Accepting the invitation seats the viewer
  // and uses up the application, so the host can't accept it afterwards.
  await viewer.ask('applyForSeat');
  await host.ask('inviteToSeat', { userID: viewer.id });
  expect(await viewer.codeOf('acceptInvitation', { inviterID: host.id })).toBe(0);
  expect(await host.codeOf('acceptApplication', { userID: viewer.id })).not.toBe(0);
  // Seat 1 was free again and went to the viewer, so this is a swap: the guest goes from 3 to 1
  // and the viewer from 1 to 3. Locked seats are listed after the people.
  await host.ask('moveUserToSeat', { fromSeatIndex: 3, toSeatIndex: 1 });
  await vi.waitFor(() => expect(places()).toEqual(['0 Maya', '1 Leo', '3 Tom', '2 locked']));
  // Seat 6 is free and granted as asked. Seat 2 is locked, and 0, 1 and 3 are taken, so the second
  // application ends on 4, the first free one.
  for (const [seatIndex, place] of [
    [6, '6 Ada'],
    [2, '4 Ada'],
  ] as const) {
    await administrator.ask('applyForSeat', { seatIndex });
    await host.ask('acceptApplication', { userID: administrator.id });
    await vi.waitFor(() => expect(places()).toContain(place));
    await administrator.ask('disconnect');
    // Both end it at the same moment.
    expect(await host.codeOf('kickUserOutOfSeat', { userID: administrator.id })).toBe(0);
    expect(await administrator.codeOf('disconnect')).toBe(0);
  }
});

it('tells everybody of a new title, and phones of what only they understand', async () => {
  const { host, viewer } = await fullRoom();
  await host.ask('updateLiveInfo', { liveName: 'Ebb' });
  await host.ask('sendCustomMessage', { businessID: 'quiz', data: '{"round":1}' });
  // Both checks are retried together until they hold in the same pass.
  await vi.waitFor(() => {
    expect(viewer.known.LiveListStore?.currentLive).toMatchObject({ liveName: 'Ebb' });
    expect(viewer.events.at(-1)).toMatch(/^onReceiveCustomMessage .*"businessID":"quiz"/);
  });
});

it('says in the chosen language why a host with guests can ask no other one', async () => {
  const { host } = await fullRoom();
  const leo = await phoneOf(person('Leo'));
  await goLive(leo);
  await host.ask('setLanguage', { language: 'zh-Hans' });
  // Taken whole instead of through `codeOf`, because the translated message matters here.
  const answer = await host.ask('requestHostConnection', { targetHostLiveID: leo.liveID });
  expect(answer).toMatchObject({ code: 100_017, message: '请先让嘉宾下麦' });
});

it('tells a host whom they could invite, and who asks them', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  for (const host of [maya!, leo!]) await goLive(host);
  await tom!.ask('joinLive', { liveID: maya!.liveID });
  // Lives of earlier tests may still be running, as a silent host's isn't ended at once. The other
  // host therefore only has to be among the candidates, while the guests of this room are compared
  // exactly.
  await vi.waitFor(() =>
    expect(maya!.known).toMatchObject({
      CoGuestStore: { candidates: [{ userID: tom!.id }] },
      CoHostStore: {
        candidates: expect.arrayContaining([expect.objectContaining({ userID: leo!.id })]),
      },
    }),
  );
  await maya!.ask('inviteToSeat', { userID: tom!.id });
  await maya!.ask('requestHostConnection', { targetHostLiveID: leo!.liveID });
  await vi.waitFor(() => {
    // Whoever has been invited is no longer offered as a candidate.
    expect(maya!.known.CoGuestStore?.candidates).toEqual([]);
    expect(leo!.known.CoHostStore?.applicant).toMatchObject({ liveID: maya!.liveID });
  });
  await maya!.ask('cancelHostConnection');
  await vi.waitFor(() => expect(leo!.known.CoHostStore?.applicant).toBeNull());
  expect(tom!.known.CoHostStore).not.toHaveProperty('candidates');

  // Forgets what was pushed before, so that only a state sent for this request can satisfy the
  // check. It has to arrive before the answer.
  delete tom!.known.LiveAudienceStore;
  await tom!.ask('fetchAudienceList');
  expect(tom!.known.LiveAudienceStore).toMatchObject({ audienceList: [{ userID: tom!.id }] });
});

it('ends the live of a host who comes back and goes to another one', async () => {
  const accounts = ['Maya', 'Leo', 'Tom'].map(person);
  const [maya, leo, tom] = await Promise.all(accounts.map(phoneOf));
  for (const host of [maya, leo]) await goLive(host!);
  await tom!.ask('joinLive', { liveID: maya!.liveID });
  maya!.socket.terminate();
  // A second connection of the same account, and so with the same live id. Coming back alone
  // leaves the live running; joining another one ends it.
  const again = await phoneOf(accounts[0]!);
  expect(await runningNow(again)).toContain(maya!.liveID);
  expect(await again.codeOf('joinLive', { liveID: leo!.liveID })).toBe(0);
  expect(await runningNow(again)).not.toContain(maya!.liveID);
  await vi.waitFor(() => expect(tom!.events).toEqual(['onLiveEnded {"reason":1}']));
  expect(again.known.LiveListStore).toMatchObject({ currentLive: { liveID: leo!.liveID } });
});

it('takes back what another host was asked', async () => {
  const [maya, leo] = await Promise.all(['Maya', 'Leo'].map(person).map(phoneOf));
  for (const host of [maya!, leo!]) await goLive(host);
  await maya!.ask('requestHostConnection', { targetHostLiveID: leo!.liveID });
  await maya!.ask('cancelHostConnection');
  expect(await leo!.codeOf('acceptHostConnection', { fromHostLiveID: maya!.liveID })).not.toBe(0);
});

it('leaves a host who has declined another one free for others', async () => {
  const [maya, leo, tom] = await Promise.all(['Maya', 'Leo', 'Tom'].map(person).map(phoneOf));
  for (const host of [maya!, leo!, tom!]) await goLive(host);
  const askLeo = { targetHostLiveID: leo!.liveID };
  await maya!.ask('requestHostConnection', askLeo);
  await leo!.ask('rejectHostConnection', { fromHostLiveID: maya!.liveID });
  // The same code as for a viewer who asks again right after being declined. It binds only that
  // asker, so the third host gets through.
  expect(await maya!.codeOf('requestHostConnection', askLeo)).toBe(100_023);
  expect(await tom!.codeOf('requestHostConnection', askLeo)).toBe(0);
});
