/*
 * Runs the built scripts of the Android app in `Phone` objects against real services that start
 * once for all tests. Closing the app is `switchOff`, and opening it again is a new `Phone` over
 * the same `disk` map, so whatever carries over must be on that map or in the services. The tests
 * also read that map to see notifications, downloads and the phone's push address. Leaving for a
 * wallet app is `leavesBy`, and coming back is `returnBy` or a link given at the start. The
 * services and the signed-in people are shared, so a test that changes them for others has to put
 * them back.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseEther } from 'viem';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import config from '@/app.config';
import { startServices } from '@/local/services';
import { readSettings } from '@/local/settings';
import { threeFreePorts } from '@/local/testServices';
import { TYPES } from '@/platform/im/constants';
import { givenPages } from './givenPages';
import { Phone, readScripts } from './phone';
import { startRelay } from './relay';
import { SessionWallet } from './sessionWallet';

const PEOPLE = '/user-api/auth/local-people';
/**
 * The app must have been exported into the folder that the variable names before these tests
 * start. Otherwise `readdirSync` in `beforeAll` throws.
 */
const BUILT = `${process.env.VORNA_ANDROID_BUILD}/_expo/static/js/android`;

const folder = mkdtempSync(join(tmpdir(), 'vorna-android-'));
let services: Awaited<ReturnType<typeof startServices>>;
let manifest: { extra: { appConfig: object } };
let scripts: Awaited<ReturnType<typeof readScripts>>;
let people: Record<'maya' | 'leo' | 'jonas' | 'grace', { imUserId: string; session: SignedIn }>;
interface SignedIn {
  access_token: string;
}

/**
 * Without a body this is a GET. Any body, even `{}`, makes it a POST, which is how a call is ended
 * or cancelled. The status isn't checked, so a refusal comes back as its parsed body.
 */
async function ask(path: string, body?: object, token = '') {
  const headers = {
    ...{ 'Content-Type': 'application/json', 'X-Device-Fingerprint': 'page' },
    ...(token && { Authorization: `Bearer ${token}` }),
  };
  const request = body && { method: 'POST', body: JSON.stringify(body) };
  const answer = await fetch(services.context.settings.apiOrigin + path, { headers, ...request });
  return answer.json();
}

beforeAll(async () => {
  const port = String(await threeFreePorts());
  // Port and folder come after the environment and so win over values set there, which keeps the
  // tests in a temporary folder of their own.
  services = await startServices(
    readSettings({ ...process.env, VORNA_PORT: port, VORNA_DATA: folder }),
  );
  const { apiOrigin: api, webOrigin: web } = services.context.settings;
  // This can be built only now, since the origins are known once the services run. Later entries
  // win over those of the app's own config.
  const appConfig = {
    ...config.extra?.appConfig,
    ...{ API_BASE_URL: api, CHAT_API_BASE_URL: api },
    ...{ WEB_LOGIN_BASE_URL: web, DEVELOPER_PAGES: 'true' },
    WALLET_RELAY_PROJECT: 'a'.repeat(32),
    SHORTEST_SPLASH_MS: 0,
  };
  manifest = { ...config, extra: { appConfig } };
  // The first entry of the folder is taken as the script, so a build should leave just one there.
  scripts = await readScripts(join(BUILT, readdirSync(BUILT)[0] ?? ''));
  // The id of a local person is enough to get a session, so no login page takes part. `switchOn`
  // later hands such a session to the app.
  const signIn = async (name: string) => {
    const account = services.context.accounts.byEmail(`${name}@vorna.local`);
    const imUserId = account?.imUserId ?? '';
    return { imUserId, session: await ask(PEOPLE, { imUserId }) };
  };
  people = {
    ...{ maya: await signIn('maya'), leo: await signIn('leo') },
    // Both have no wallet yet.
    ...{ jonas: await signIn('jonas'), grace: await signIn('grace') },
  };
});
afterAll(async () => {
  // The services keep their data in this folder, so they stop before it is deleted.
  await services.stop();
  rmSync(folder, { recursive: true, force: true });
});

test('a call rings in the notifications, where it is answered also after the app was closed', async () => {
  const { maya, leo } = people;
  const { access_token: token } = leo.session;
  const { im } = services.context;
  const { isOnline } = im;
  // Registered before the override, this puts the real function back even if the test fails.
  // Otherwise Leo would count as online in the tests that follow.
  onTestFinished(() => void (im.isOnline = isOnline));
  // He has no phone here, and a call whose caller is gone ends after five seconds.
  im.isOnline = (user) => user === leo.imUserId || isOnline(user);
  // Leo calls through the API, without an app of his own, and the id lets the test ask the service
  // what became of the call.
  const call = async () => {
    const asked = { calleeImUserId: maya.imUserId, mediaType: 'audio' };
    return (await ask('/api/call/start', asked, token)).data.callId;
  };
  const statusOf = async (id: string) =>
    (await ask(`/api/call/${id}`, undefined, token)).data.status;
  /** They hear each other; then Leo hangs up. */
  const talk = async (listener: Phone, id: string) => {
    await listener.sees(/^Voice call · /);
    await ask(`/api/call/${id}/end`, {}, token);
    await listener.sees('Call ended');
  };

  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  const first = await call();
  await phone.sees('Accept');
  // The call stays, and the app can be used meanwhile.
  phone.goBack();
  // Going back left the call ringing, so this strip must lead to it again with the choice still
  // open.
  await phone.press('Tap to return to call');
  await phone.sees('Accept');
  await phone.chooseOnCall('decline');
  await expect.poll(() => statusOf(first)).toBe('rejected');

  phone.goAway();
  const second = await call();
  await phone.chooseOnCall('accept');
  await talk(phone, second);

  phone.goAway();
  const third = await call();
  // The notification has to be on the disk before the app is switched off, because the next start
  // has nothing else to learn of the call from. The pattern ties it to this call's id and its
  // caller.
  await expect
    .poll(() => disk.get('notification of a call'))
    .toMatch(new RegExp(`${third}.*Leo Tanaka`));
  phone.switchOff();
  // No app is running when the choice is made. The next `Phone` on the same disk finds it and
  // tells the service, which is why the status is polled only after that start.
  await phone.chooseOnCall('decline');
  const next = new Phone(scripts, manifest, disk);
  await expect.poll(() => statusOf(third)).toBe('rejected');

  next.goAway();
  const fourth = await call();
  await expect.poll(() => disk.has('notification of a call')).toBe(true);
  next.switchOff();
  await next.chooseOnCall('accept');
  // Nobody waits for the start to be over.
  const { appConfig } = manifest.extra;
  // A splash of 1,000,000 ms would last almost 17 minutes. The call can therefore be seen in time
  // only if answering it doesn't wait for the splash to end.
  const slowStart = {
    ...manifest,
    extra: { appConfig: { ...appConfig, SHORTEST_SPLASH_MS: 1e6 } },
  };
  const last = new Phone(scripts, slowStart, disk);
  await talk(last, fourth);
  last.switchOff();
  expect([...phone.errors, ...next.errors, ...last.errors]).toEqual([]);
});

/** Maya's phone. */
async function switchOn(disk: Map<string, string>): Promise<Phone> {
  const phone = new Phone(scripts, manifest, disk);
  const { webOrigin } = services.context.settings;
  // The session arrives as a message from the web login page, the same way a real sign-in ends.
  // Seeing Leo's name then means that the chats have loaded.
  await phone.hearPage(webOrigin, { type: 'LOGIN_SUCCESS', payload: people.maya.session });
  await phone.sees('Leo Tanaka');
  return phone;
}

test('every page of the Android app opens', async () => {
  const { access_token: token } = people.maya.session;
  const read = (path: string) => ask(path, undefined, token);
  // Some pages need parameters, which are looked up here by page name. A page without an entry
  // opens with `undefined`.
  const given: Record<string, object> = await givenPages(services.context, read);
  const phone = await switchOn(new Map());
  const wrong: string[] = [];
  for (const page of phone.pages()) {
    // Errors pile up over the whole run, so the count before opening tells which belong to this
    // page. With 2 before and 3 after, `slice(2)` yields the one new error.
    const before = phone.errors.length;
    await phone.open(page, given[page]);
    const found = [...phone.errors.slice(before), ...phone.misplaced()];
    wrong.push(...found.map((fault) => `${page}: ${fault}`));
    phone.goBack();
  }
  phone.switchOff();
  // Faults are collected over all pages and compared once, so a failure names every faulty page
  // instead of stopping at the first.
  expect(wrong).toEqual([]);
});

test('a message notifies in the background; tapped after the app was closed, it opens its chat', async () => {
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  phone.goAway();
  services.context.im.sendText(people.leo.imUserId, people.maya.imUserId, 'Are you there?');
  await phone.tapMessage();
  phone.switchOff();
  const again = new Phone(scripts, manifest, disk);
  // The input field shows that the chat itself is open. The text alone could also stand in the
  // list of chats.
  await again.sees('Send a message');
  await again.sees('Are you there?');
  again.switchOff();
  expect([...phone.errors, ...again.errors]).toEqual([]);
});

test('a tapped notification leads past the chat that lay open, whose new messages stay unread', async () => {
  const { im } = services.context;
  const { maya, leo, jonas } = people;
  // Reads the count as the service keeps it for Maya, not as the screen shows it. It is
  // `undefined` when there is no such chat.
  const unreadOf = ({ imUserId }: typeof leo) => {
    const { conversationList } = im.as(maya.imUserId, 'getConversations', {});
    const chat = `${TYPES.CONV_C2C}${imUserId}`;
    return conversationList.find((one) => one.conversationID === chat)?.unreadCount;
  };
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  await phone.press('Leo Tanaka');
  // Opening the chat marks it as read. Starting from 0 makes the 1 at the end stand for just the
  // message sent meanwhile.
  await expect.poll(() => unreadOf(leo)).toBe(0);
  phone.goAway();
  im.sendText(leo.imUserId, maya.imUserId, 'Later is fine');
  im.sendText(jonas.imUserId, maya.imUserId, 'Look up!');
  // Two messages are sent, and the tap must hit the later one. Waiting for Jonas's text makes sure
  // that his notification is the one in place.
  await expect.poll(() => disk.get('notification of a message')).toContain('Look up!');
  await phone.tapMessage();
  await expect.poll(() => unreadOf(jonas)).toBe(0);
  // This is checked after Jonas's chat was read, when the app is in front again. Had it come back
  // through Leo's open chat, that message would have been marked as read and the count would be 0.
  expect(unreadOf(leo)).toBe(1);
  phone.switchOff();
  expect(phone.errors).toEqual([]);
});

test('whoever wants to hear of no messages is still called', async () => {
  const { im } = services.context;
  const { maya, leo } = people;
  const usual = { option: TYPES.V2TIM_RECEIVE_MESSAGE, startSecond: 0, duration: 86_400 };
  // Maya is shared with the other tests, some of which wait for her message notifications, so her
  // usual option is restored even after a failure.
  onTestFinished(() => void im.as(maya.imUserId, 'setReceiveOption', usual));
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  for (const step of ['Me', 'Settings', 'New Message Notifications']) await phone.press(step);
  await phone.press('Receive messages online but no offline push notifications');
  const option = () => im.as(maya.imUserId, 'getReceiveOption', null);
  await expect.poll(option).toBe(TYPES.V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE);
  phone.goAway();
  im.sendText(leo.imUserId, maya.imUserId, 'No hurry');
  const { access_token: token } = leo.session;
  const { data } = await ask('/api/call/start', { calleeImUserId: maya.imUserId }, token);
  // The call goes out after the message. Once its notification is there, a missing one for the
  // message means it was held back, not merely late.
  await expect.poll(() => disk.has('notification of a call')).toBe(true);
  expect(disk.has('notification of a message')).toBe(false);
  // The service must still know this phone's push address, because a call reaches the app in the
  // background through it.
  expect(im.pushTokenOf(maya.imUserId)).toBe(disk.get('address of this phone'));
  // Left ringing, the call could disturb the tests that follow with the same two people.
  await ask(`/api/call/${data.callId}/cancel`, {}, token);
  phone.switchOff();
  expect(phone.errors).toEqual([]);
});

test('a photo still goes to its chat when the phone has closed the app behind the camera', async () => {
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  for (const step of ['Leo Tanaka', 'More', 'Take Photo']) await phone.press(step);
  // The picture must have reached the disk before the app is closed, as the next start can offer
  // only what it finds there.
  await expect.poll(() => [...disk.keys()].join()).toContain('photo.jpeg');
  phone.switchOff();
  const again = new Phone(scripts, manifest, disk);
  await again.sees('Send to Leo Tanaka?');
  await again.press('Send');
  const { im } = services.context;
  // Looks from Leo's side, so it passes once the image has reached the service and not merely
  // Maya's screen.
  const last = () => {
    const { conversationList } = im.as(people.leo.imUserId, 'getConversations', {});
    const withMaya = `${TYPES.CONV_C2C}${people.maya.imUserId}`;
    return conversationList.find((one) => one.conversationID === withMaya)?.lastMessage?.type;
  };
  await expect.poll(last).toBe(TYPES.MSG_IMAGE);
  again.switchOff();
  expect([...phone.errors, ...again.errors]).toEqual([]);
});

test('whoever signs out without a network is reached on this phone no more', async () => {
  const { im } = services.context;
  const { maya } = people;
  // `disk` is declared on the next line, which is fine because the function is first called after
  // that.
  const address = () => disk.get('address of this phone');
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  await expect.poll(() => im.pushTokenOf(maya.imUserId)).toBe(address());
  phone.renewAddress();
  // The expected address is read once, as the poll begins, so `renewAddress` must already have
  // stored the new one. The service has to follow the change.
  await expect.poll(() => im.pushTokenOf(maya.imUserId)).toBe(address());

  // Without a network, the sign-out can't tell the service to forget this phone. The app must
  // still reach the login page.
  phone.setNetwork(false);
  await phone.press('Me');
  await phone.press('Settings');
  await phone.press('Log out');
  await phone.sees('Are you sure you want to log out?');
  await phone.press('Log out');
  await phone.isAt('Login');
  phone.switchOff();
  // The address stays on the disk as the sign of unfinished work. The next start, whose network
  // wasn't cut, must complete it and remove the entry.
  expect(address()).toBeDefined();

  const again = new Phone(scripts, manifest, disk);
  await expect.poll(address).toBeUndefined();
  again.switchOff();
});

/** The test wallet of this machine, as one of its accounts uses it. */
async function openWallet(wish: string) {
  // `wish` is the query by which the page picks the accounts to offer, such as `wish=okx&isNew=1`.
  // `own` is the name of the account that signs, and `addressOf` finds addresses by such names.
  const pages = `${services.context.settings.webOrigin}/pages`;
  const offer = await (await fetch(`${pages}/accounts?${wish}`)).json();
  const { own, accounts }: { own: string; accounts: { name: string; address: string }[] } = offer;
  return {
    own,
    addressOf: (name: string) => accounts.find((one) => one.name === name)?.address ?? '',
    // Passes a wallet request on in the name of `own` and returns only the `result` of the answer.
    async wallet(method: string, params: unknown[]) {
      const body = JSON.stringify({ method, params, account: own });
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(`${pages}/wallet`, { method: 'POST', headers, body });
      return (await answer.json()).result;
    },
  };
}

type OpenWallet = Awaited<ReturnType<typeof openWallet>>;

/** The page that the wallet app is to show, with what it must know. */
async function askedOf(phone: Phone): Promise<URLSearchParams> {
  const link = await phone.leavesBy();
  // Some links carry the page to show inside `dappUrl`, others are that page themselves. Either
  // way the caller gets the parameters of the page, such as `state`.
  return new URL(link.searchParams.get('dappUrl') ?? link).searchParams;
}

/** Signs in or binds a wallet as its page does: signs the service's text and posts the signature. */
async function prove({ own, addressOf, wallet }: OpenWallet, purpose: 'login' | 'bind') {
  const walletAddress = addressOf(own);
  const wish = { walletAddress, chainType: 'evm', purpose };
  // The signed text has to be the one the service issued for this address and purpose. It goes
  // back along with the signature, in base64url so that it fits into a link.
  const { message } = await ask('/user-api/auth/wallet/nonce', wish);
  const signature = await wallet('personal_sign', [message]);
  const messageB64 = Buffer.from(message).toString('base64url');
  return new URLSearchParams({ walletAddress, signature, messageB64 });
}

test('an invited newcomer signs in through a wallet, also when the app was closed meanwhile', async () => {
  const { webOrigin: web } = services.context.settings;
  const wallet = await openWallet('wish=okx&isNew=1');
  const code = people.leo.imUserId.slice(0, 8);
  // `state` is taken from the link by which the app left and returned in the answer, so each
  // answer belongs to one departure. The answer is only built here, and the caller decides when it
  // arrives.
  const leaveFor = async (phone: Phone) => {
    await phone.hearPage(web, { type: 'NATIVE_OKX_LOGIN' });
    const state = (await askedOf(phone)).get('state');
    return `vorna://okx/login?state=${state}&${await prove(wallet, 'login')}`;
  };
  const phone = new Phone(scripts, manifest, new Map(), `vorna://invite?code=${code}`);
  // `leaveFor` finishes first, while the app waits. Only then does its link bring the app back.
  phone.returnBy(await leaveFor(phone));
  await phone.sees('Invite code bound successfully');
  phone.switchOff();

  const disk = new Map<string, string>();
  const other = new Phone(scripts, manifest, disk);
  const answer = await leaveFor(other);
  other.switchOff();
  // This app never asked for the answer it starts with. It can match `state` only through what the
  // closed one left on the same disk.
  const again = new Phone(scripts, manifest, disk, answer);
  await again.sees('No conversations yet');
  again.switchOff();
  expect([phone, other, again].flatMap(({ errors }) => errors)).toEqual([]);
});

test('a link to a replay starts the app there, and waits for whoever must sign in first', async () => {
  const disk = new Map<string, string>();
  const { webOrigin, apiOrigin } = services.context.settings;
  const phone = new Phone(scripts, manifest, disk, 'vorna://replay/night-train');
  // Nobody is signed in at the start, so the link must be kept until the session arrives and be
  // followed then.
  await phone.hearPage(webOrigin, { type: 'LOGIN_SUCCESS', payload: people.maya.session });
  await phone.isAt('ReplayPlayback');
  await phone.sees('Last light from the night train');
  phone.goBack();
  await phone.isAt('ConversationList');
  // The service's own share address must lead to the same page as the app's scheme, here while the
  // app is already running.
  phone.returnBy(`${apiOrigin}/api/live/replays/paper-plane/share/view`);
  await phone.isAt('ReplayPlayback');
  phone.switchOff();
  // The disk already holds a session, so this start goes to the replay without a sign-in.
  const again = new Phone(scripts, manifest, disk, 'vorna://replay/night-train');
  await again.isAt('ReplayPlayback');
  again.switchOff();
  expect([...phone.errors, ...again.errors]).toEqual([]);
});

test('somebody goes live, another one watches, and then they see each other in a video call', async () => {
  const { webOrigin: web } = services.context.settings;
  const { maya, leo } = people;
  // For the headphones only the presence of the key counts. They are plugged in for the viewer and
  // not for the host.
  const [disk, withHeadphones] = [new Map<string, string>(), new Map([['headphones', '']])];
  const host = new Phone(scripts, manifest, disk);
  const viewer = new Phone(scripts, manifest, withHeadphones);
  const areLoud = () => [disk, withHeadphones].map((one) => one.get('is loud'));
  await host.hearPage(web, { type: 'LOGIN_SUCCESS', payload: leo.session });
  await viewer.hearPage(web, { type: 'LOGIN_SUCCESS', payload: maya.session });
  for (const step of ['Live', 'Go Live', 'Start live']) await host.press(step);
  await host.sees('Camera off');
  await viewer.press('Live');
  await viewer.press('0 watching · Leo Tanaka');
  // The row showed 0 before the viewer came in, so the 1 is this viewer.
  await viewer.sees('1 watching');
  // Each shows one video: the host's.
  for (const phone of [host, viewer]) await expect.poll(phone.pictures).toHaveLength(1);
  // The order is host, then viewer: the loudspeaker is on without headphones and off with them.
  expect(areLoud()).toEqual(['true', 'false']);
  expect([...host.misplaced(), ...viewer.misplaced()]).toEqual([]);
  await host.press('End');
  await viewer.sees('The live stream has ended');
  await viewer.press('OK');

  await viewer.press('Messages');
  for (const step of ['Leo Tanaka', 'More', 'Call', 'Video call']) await viewer.press(step);
  await host.sees('Accept');
  // The headphones change hands while it rings.
  disk.set('headphones', '');
  // With the headphones swapped before the call is accepted, the expected pair turns from `true,
  // false` into `false, true`. A setting left over from the live stream would fail here.
  withHeadphones.delete('headphones');
  await host.press('Accept');
  // In the call each side shows two videos, while the stream had one for both.
  for (const phone of [host, viewer]) await expect.poll(phone.pictures).toHaveLength(2);
  await expect.poll(areLoud).toEqual(['false', 'true']);
  expect([...host.misplaced(), ...viewer.misplaced()]).toEqual([]);
  await host.press('End');
  await viewer.sees('Call ended');
  host.switchOff();
  viewer.switchOff();
  expect([...host.errors, ...viewer.errors]).toEqual([]);
});

/**
 * Expects the wallet page to be open or opening. The first Transfer leads from the address to the
 * amount, and the second one asks the wallet to pay.
 */
async function fillIn(phone: Phone, to: string, amount: string): Promise<void> {
  await phone.sees('Total assets (USD)');
  await phone.press('Send');
  await phone.sees('Choose a token to transfer');
  await phone.press('VTC');
  await phone.type('Receiving address', to);
  await phone.press('Transfer');
  await phone.type('Transfer amount', amount);
  await phone.press('Transfer');
}

test('a wallet app signs a payment and leads back, also when the app was closed meanwhile', async () => {
  const { webOrigin: web } = services.context.settings;
  const opened = await openWallet('wish=okx&isNew=1');
  const { addressOf, wallet } = opened;
  // The wallet signs the transaction without sending it, and the link carries the signed one back
  // with the `state` it belongs to. A page without `txB64` fails at once, because `JSON.parse`
  // throws on empty text.
  const sign = async (given: URLSearchParams) => {
    const tx = JSON.parse(Buffer.from(given.get('txB64') ?? '', 'base64').toString());
    const signedTx = await wallet('eth_signTransaction', [tx]);
    return `vorna://okx/sign?state=${given.get('state')}&signedTx=${signedTx}`;
  };
  const pay = async (phone: Phone, amount: string) => {
    await fillIn(phone, addressOf('leo'), amount);
    return sign(await askedOf(phone));
  };

  const disk = new Map<string, string>();
  const phone = new Phone(scripts, manifest, disk);
  await phone.hearPage(web, { type: 'LOGIN_SUCCESS', payload: people.jonas.session });
  for (const step of ['Me', 'My Wallet', 'Add wallet', 'OKX Wallet', 'Connect OKX']) {
    await phone.press(step);
  }
  const state = (await askedOf(phone)).get('state');
  // Binding takes the same proof as a login but with the purpose `bind`, and it belongs to Jonas,
  // who is already signed in.
  phone.returnBy(`vorna://okx/bind?state=${state}&${await prove(opened, 'bind')}`);

  phone.returnBy(await pay(phone, '1.5'));
  await phone.sees('Transfer submitted');
  phone.switchOff();

  // The next one is for a friend, whose chat shows it.
  const { im } = services.context;
  im.people.requestFriend(people.jonas.imUserId, people.leo.imUserId);
  // The message gives Jonas a chat with Leo, which the next start opens to pay from. There the
  // receiver is known, so no address is typed.
  im.sendText(people.leo.imUserId, people.jonas.imUserId, 'Lunch was 2');
  const next = new Phone(scripts, manifest, disk);
  for (const step of ['Leo Tanaka', 'More', 'Transfer', 'VTC']) await next.press(step);
  await next.type('Transfer amount', '2');
  await next.press('Transfer');
  const answer = await sign(await askedOf(next));
  next.switchOff();
  // The app that asked is gone. This one must recognise the signed payment by what lies on the
  // disk, send it and also show it in the chat.
  const again = new Phone(scripts, manifest, disk, answer);
  await again.sees('Transfer submitted');
  await again.sees('[Transfer]');
  again.switchOff();
  expect([...phone.errors, ...next.errors, ...again.errors]).toEqual([]);
});

test('a wallet without pages of ours pays by a session, which outlives the app but not the sign-out', async () => {
  const { webOrigin: web } = services.context.settings;
  const { own, addressOf, wallet: answer } = await openWallet('wish=binance&isNew=1');
  const relay = await startRelay();
  Phone.relay = relay.address;
  // The wallet waits for this promise before it answers. It starts out fulfilled, so the first
  // requests are answered at once. Each request waits for the promise that stands here when it
  // comes in, so a new one must be set before the payment starts.
  let approved = Promise.resolve();
  let newest = '';
  const wallet = await SessionWallet.start(relay.address, addressOf(own), async (...asked) => {
    // Keeps the latest request as text, so that the test can tell when a payment has reached the
    // wallet.
    newest = JSON.stringify(asked);
    await approved;
    return answer(...asked);
  });

  const disk = new Map<string, string>();
  const phone = new Phone(scripts, manifest, disk);
  await phone.hearPage(web, { type: 'LOGIN_SUCCESS', payload: people.grace.session });
  // While this is set, no app takes links that start with `bnc:`, so the app has to report that
  // the wallet did not open.
  phone.untaken = /^bnc:/;
  for (const step of ['Me', 'My Wallet', 'Add wallet', 'Binance Wallet']) await phone.press(step);
  await phone.sees(/^Binance Wallet did not open on this device/);
  phone.untaken = undefined;
  // The wallet accepts just one of the two networks it is offered. The session therefore stands,
  // but the payment on Harbor below is refused.
  wallet.taken = ['eip155:31338'];
  // Another wallet app takes the code that is shown instead.
  await phone.press('Open here');
  await wallet.pair(await phone.leavesBy());
  // To sign the proof of its address.
  expect((await phone.leavesBy()).searchParams.has('requestId')).toBe(true);
  expect(wallet.offered).toEqual(['eip155:31337', 'eip155:31338']);
  // This link only brings the app to the front. It carries no result, since the wallet's answer
  // comes through the relay.
  phone.returnBy('vorna://walletconnect');
  await fillIn(phone, addressOf('leo'), '1.5');
  await phone.sees(
    'Your wallet isn’t connected to Harbor, so nothing was paid. Switch Harbor on in the wallet and try again, or pay on another network.',
  );
  wallet.taken = [];
  await phone.press('Transfer');
  await phone.press('Binance Wallet');
  // Choosing the wallet anew makes another session. The payment of 1.5 then continues without
  // being filled in again.
  await wallet.pair(await phone.leavesBy());
  expect((await phone.leavesBy()).searchParams.has('requestId')).toBe(true);
  phone.returnBy('vorna://walletconnect');
  await phone.sees('Transfer submitted');
  phone.switchOff();

  // No pairing follows this start, so the payment of 2 must go through the session kept on the
  // disk.
  const again = new Phone(scripts, manifest, disk);
  await again.press('Me');
  await again.press('My Wallet');
  await fillIn(again, addressOf('leo'), '2');
  expect((await again.leavesBy()).searchParams.has('requestId')).toBe(true);
  again.returnBy('vorna://walletconnect');
  await again.sees('Transfer submitted');

  /** The app is closed while the wallet asks its owner. */
  const closeWhilePaying = async (payer: Phone, amount: string) => {
    // `leavesBy` comes before the switch-off, so the app has already turned to the wallet when it
    // is closed. The returned `Phone` is the next start on the same disk.
    await payer.open('MyWallet');
    await fillIn(payer, addressOf('leo'), amount);
    await payer.leavesBy();
    payer.switchOff();
    return new Phone(scripts, manifest, disk);
  };
  let approve = () => {};
  // The promise runs its function at once, so `approve` is ready on the next line. From here on
  // the wallet holds its answers back.
  approved = new Promise((resolve) => (approve = resolve));
  const third = await closeWhilePaying(again, '3');
  // The approval comes after the restart, so the new app has to receive the answer to a request
  // that the closed one made.
  approve();
  await third.sees('Transfer submitted');

  approved = new Promise((resolve) => (approve = resolve));
  const last = await closeWhilePaying(third, '4');
  // Nothing is approved yet, so the app can say neither that the payment of 4 was sent nor that it
  // wasn't.
  await last.sees(/^It isn’t known whether your payment of 4 VTC was sent/);
  await last.press('History');
  await last.sees('-3 VTC');
  approve();
  // The row must appear while History stays open, since nothing is pressed between the approval
  // and this check.
  await last.sees('-4 VTC');

  approved = new Promise((resolve) => (approve = resolve));
  await last.open('MyWallet');
  await fillIn(last, addressOf('leo'), '5');
  await last.leavesBy();
  last.returnBy('vorna://walletconnect');
  // The sign-out must not overtake the payment, so this waits until the request is at the wallet.
  // Amounts travel in hex in the smallest unit: 5 becomes 5 × 10^18, or `4563918244f40000`.
  await expect.poll(() => newest).toContain(parseEther('5').toString(16));
  // Earlier sessions may already have ended, so the sign-out is measured by one more than the
  // count at this point.
  const before = wallet.ended;
  await last.open('AllSettings');
  await last.press('Log out');
  await last.sees('Are you sure you want to log out?');
  await last.press('Log out');
  await expect.poll(() => wallet.ended).toBe(before + 1);
  // Approved after the sign-out, the payment is reported once its payer has signed in again.
  approve();
  await last.hearPage(web, { type: 'LOGIN_SUCCESS', payload: people.grace.session });
  await last.sees('Transfer submitted');
  last.switchOff();
  // The wallet talks through the relay, so it ends first.
  await wallet.end();
  relay.close();
  expect([phone, again, third, last].flatMap(({ errors }) => errors)).toEqual([]);
});

test('the Android app signs in, talks, shows money and comes back after it was closed', async () => {
  const disk = new Map<string, string>();
  const phone = await switchOn(disk);
  await phone.press('Leo Tanaka');
  await phone.type('Send a message', 'Sent by a phone');
  await phone.press('Send');
  await phone.sees('Not read yet');
  await phone.press('More');
  await phone.press('Album');
  await phone.sees('[Image]');
  await phone.press('More');
  await phone.press('File');
  await phone.sees('notes.txt');
  // `misplaced` looks at what is on screen now, so it is asked again on each page before leaving
  // it.
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  await phone.press('Vorna AI');
  await phone.sees('Hi, I’m Vorna AI');
  await phone.type('Ask how Vorna works', 'what is gas?');
  await phone.press('Send');
  await phone.sees('Regenerate');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  await phone.press('Me');
  await phone.press('My Wallet');
  await phone.sees('Total assets (USD)');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  await phone.press('Settings');
  await phone.press('General');
  await phone.sees('Language');
  expect(phone.misplaced()).toEqual([]);
  phone.goBack();
  // Every shared piece in all its states.
  await phone.press('Gallery');
  await phone.sees('Rows');
  expect(phone.misplaced()).toEqual([]);
  phone.switchOff();
  expect(phone.errors).toEqual([]);

  const again = new Phone(scripts, manifest, disk);
  await again.press('Leo Tanaka');
  // The text comes from a new start, so it shows that the message lasted beyond the app that sent
  // it.
  await again.sees('Sent by a phone');
  await again.press('notes.txt');
  await again.press('Downloaded. Tap to open');
  await again.press('Download / Save');
  await again.sees('File saved to Downloads');
  // The saved file is compared by its content, because the message on screen alone wouldn't show
  // what was written.
  expect(disk.get('download notes.txt')).toBe('Milk and bread');
  again.switchOff();
  expect(again.errors).toEqual([]);
});
