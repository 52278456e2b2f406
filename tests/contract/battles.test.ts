/*
 * Plays battles and host connections between live rooms through local services, with several
 * phones on WebSocket lines. openPhone makes an account, its line and a list of the events heard;
 * ask sends a call and insists on code 0. The mock leads the app's own calls to the line of the
 * phone held in mayas, and state pushed on that line goes into the live stores. So the stores show
 * Maya's view while the other phones are driven by bare calls. The services must be up before a
 * phone is opened, and state pushed before mayas.phone is set reaches no store.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { OFFERED_GIFTS } from '@/local/live/seated/offeredGifts';
import { startTestServices } from '@/local/testServices';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { battleOperations } from '@/live/seated/stores/battleState';
import { createConnection } from '@/platform/liveRooms/connection';
import {
  battleStore,
  coGuestStore,
  coHostStore,
  isLiveStoreName,
  liveStates,
} from '@/platform/liveRooms/liveStates';

/**
 * A push is read in one of two ways: with an event its name is noted in heard, and without one its
 * state may go to a store.
 */
type News = {
  store: string;
  roomID: string | null;
  event?: string;
  state: object;
};

/** Maya's phone has the app's own states; the others have lines alone. */
const mayas = vi.hoisted(() => ({ phone: undefined as ReturnType<typeof openPhone> | undefined }));
// Vitest moves this mock above the imports, so the factory can rely only on hoisted values such as
// mayas. The phone is looked up at each call, which lets each test put in its own.
vi.mock('@/platform/liveRooms/liveRooms', () => ({
  liveRooms: {
    callAPI: ({ api, params }: { api: string; params: Record<string, unknown> }) =>
      mayas.phone?.line.call(api, params),
  },
}));

let services: Awaited<ReturnType<typeof startTestServices>>;
beforeAll(async () => {
  services = await startTestServices();
  // Code that reads the global WebSocket gets the client from ws from here on, until afterAll puts
  // the former global back.
  vi.stubGlobal('WebSocket', WebSocket);
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await services.end();
});

function openPhone(name: string) {
  const { context, settings } = services;
  const heard: string[] = [];
  const line = createConnection({
    // Only the first match is replaced, so http becomes ws and https becomes wss.
    address: () => `${settings.apiOrigin.replace('http', 'ws')}/live-rooms`,
    onPush(news) {
      const { store, roomID, event, state } = news as News;
      if (event) heard.push(event);
      else if (mayas.phone?.line === line && isLiveStoreName(store)) {
        liveStates[store].receive(roomID, state);
      }
    },
    isInRoom: () => false,
    onSignedIn: () => undefined,
    onLost: () => undefined,
    onBeat: () => undefined,
  });
  const { sdkAppId, userId, userSig } = context.im.issueUserSig(
    context.accounts.create({ name }).imUserId,
  );
  // The name of the call is compared along with its code, so that a failure says which call was
  // refused.
  const ask = async (api: string, params = {}) => {
    const { code, data } = await line.call(api, params);
    expect([api, code]).toEqual([api, 0]);
    return data as Record<string, string>;
  };
  return {
    ...{ id: userId, liveID: `live_${userId}`, line, heard, ask },
    login: () => line.login({ sdkAppID: sdkAppId, userID: userId, userSig }),
  };
}

it('hosts compete for likes and gifts until one of them parts', async () => {
  const [maya, leo, tom] = ['Maya', 'Leo', 'Tom'].map(openPhone);
  // Set before the logins, so that state pushed from the first moment on finds its store.
  mayas.phone = maya;
  const { id, liveID } = maya!;
  for (const phone of [maya!, leo!, tom!]) await phone.login();
  for (const host of [maya!, leo!]) {
    await host.ask('createLive', { liveInfo: { liveID: host.liveID, liveName: 'Quay' } });
  }
  const now = battleStore.of(liveID);
  const call = { liveID, userIDList: [leo!.id] };
  // The two hosts are not connected yet, and a battle needs that: the request fails until the
  // connection below is accepted.
  await expect(runLiveOperation(battleOperations.requestBattle, call)).rejects.toThrow('Connect');
  await maya!.ask('requestHostConnection', { targetHostLiveID: leo!.liveID });
  await leo!.ask('acceptHostConnection', { fromHostLiveID: liveID });

  const asked: unknown[] = [];
  // The battle's ID comes through onSuccess, not from the awaited result, so it is collected in a
  // list.
  await battleOperations.requestBattle({ ...call, onSuccess: (data) => asked.push(data) });
  const [battle] = asked as { battleID: string }[];
  await tom!.ask('joinLive', { liveID: leo!.liveID });
  await tom!.ask('sendLike', { count: 3 });
  await leo!.ask('acceptBattle', battle);
  const gift = OFFERED_GIFTS[0]!.gifts[0]!;
  await tom!.ask('sendLike', { count: 7 });
  await tom!.ask('sendGift', { giftID: gift.id, count: 2 });
  // Tom is in Leo's room, so Maya stays at 0. The 3 likes sent before the battle was accepted do
  // not count: a gift of 5 coins would give Leo 7 + 2 * 5 = 17.
  const battleScore = { [id]: 0, [leo!.id]: 7 + 2 * gift.coins };
  await vi.waitFor(() => expect(now.get()).toMatchObject({ battleScore }));
  expect(now.get().currentBattleInfo).toMatchObject(battle!);
  expect(now.get().battleUsers.map(({ userName }) => userName)).toEqual(['Maya', 'Leo']);

  // Leaving the connection ends the battle too, and Tom in the audience hears of it as the hosts
  // do.
  await leo!.ask('exitHostConnection');
  await vi.waitFor(() => expect(now.get().currentBattleInfo).toBeNull());
  for (const { heard } of [maya!, leo!, tom!]) {
    await expect.poll(() => heard).toContain('onBattleEnded');
  }
  for (const { line } of [maya!, leo!, tom!]) line.close();
});

it('a host’s phone knows whom they could invite, and who asks them', async () => {
  const [maya, leo, tom] = ['Maya', 'Leo', 'Tom'].map(openPhone);
  mayas.phone = maya;
  const { liveID } = maya!;
  for (const phone of [maya!, leo!, tom!]) await phone.login();
  for (const host of [maya!, leo!]) {
    await host.ask('createLive', { liveInfo: { liveID: host.liveID, liveName: 'Quay' } });
  }
  await tom!.ask('joinLive', { liveID });
  const [guests, hosts] = [coGuestStore.of(liveID), coHostStore.of(liveID)];
  const idsOf = (people: readonly { userID: string }[]) => people.map(({ userID }) => userID);
  await vi.waitFor(() => expect(idsOf(guests.get().candidates)).toEqual([tom!.id]));
  // Tom must be the sole candidate guest, whereas the list of hosts need only contain Leo and may
  // hold others.
  await vi.waitFor(() => expect(idsOf(hosts.get().candidates)).toContain(leo!.id));
  await leo!.ask('requestHostConnection', { targetHostLiveID: liveID });
  await vi.waitFor(() => expect(hosts.get().applicant?.liveID).toBe(leo!.liveID));
  await maya!.ask('acceptHostConnection', { fromHostLiveID: leo!.liveID });
  await vi.waitFor(() => expect(hosts.get().applicant).toBeNull());
  // A host who is connected is no longer one to invite, so Leo has to leave the candidates as
  // well.
  await vi.waitFor(() => expect(idsOf(hosts.get().candidates)).not.toContain(leo!.id));
  for (const { line } of [maya!, leo!, tom!]) line.close();
});

it('a battle that nobody accepts leaves its hosts free for the next', async () => {
  const [maya, leo] = ['Maya', 'Leo'].map(openPhone);
  // Neither phone is put into mayas, so no store takes part and the outcome is read from what each
  // phone heard.
  for (const host of [maya!, leo!]) {
    await host.login();
    await host.ask('createLive', { liveInfo: { liveID: host.liveID, liveName: 'Quay' } });
  }
  await maya!.ask('requestHostConnection', { targetHostLiveID: leo!.liveID });
  await leo!.ask('acceptHostConnection', { fromHostLiveID: maya!.liveID });
  const call = () => maya!.ask('requestBattle', { userIDList: [leo!.id] });
  const refused = await call();
  // Called on the line itself, since ask would insist on code 0. Maya made this request and cannot
  // accept it herself.
  expect((await maya!.line.call('acceptBattle', refused)).code).not.toBe(0);
  await leo!.ask('rejectBattle', refused);
  // The inner call runs first: it asks for a second battle, which is then cancelled at once.
  await maya!.ask('cancelBattleRequest', { ...(await call()), userIDList: [leo!.id] });
  const last = await call();
  await leo!.ask('acceptBattle', last);
  await maya!.ask('exitBattle', last);
  // The filter leaves out the news about connecting. Leo hears three requests, one of them
  // cancelled, while Maya hears the answers but nothing of her own cancelling. The order counts as
  // well.
  await vi.waitFor(() =>
    expect(
      [maya!.heard, leo!.heard].map((heard) => heard.filter((one) => /Battle/.test(one))),
    ).toEqual([
      ['onBattleRequestRejected', 'onBattleRequestAccepted', 'onBattleEnded'],
      [
        'onBattleRequestReceived',
        'onBattleRequestReceived',
        'onBattleRequestCancelled',
        'onBattleRequestReceived',
        'onBattleEnded',
      ],
    ]),
  );
  for (const { line } of [maya!, leo!]) line.close();
});
