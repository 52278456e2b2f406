import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { filledText } from '@/foundation/schemas/schemas';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { createAlertDesk } from '@/foundation/ui/alerts/alertDesk';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import {
  addressOfKey,
  serializeTransaction,
  signTransaction,
  transactionHash,
} from '@/platform/wallets/evm';
import { loadEvm } from '@/wallet/core/chain/loadEvm';
import type { SignTransactionResult } from '@/wallet/core/signing/signing.types';
import { WalletError } from '@/wallet/core/walletError';
import { finishEarlierPayments } from './earlierPayments';
import { createPayments, paymentWith } from './payments';
import { newPaymentNote, payWithWallet } from './payWithWallet';
import { applyWalletAnswers, loadChecks, storeWalletAnswer } from './walletAnswers';

/** How a payment may stand, and what its payer has to know of it before they pay again. */
const NEWS = {
  /** Its page and its wallet are open. */
  open: 'unsure',
  /** Its page has gone, and its wallet may still send it. */
  left: 'unsure',
  /** The same after a restart: a signature still counts, too. */
  restarted: 'unsure',
  sent: 'paid',
  missing: 'unsure',
  arrived: 'paid',
  unmade: 'nothing',
};
type Standing = keyof typeof NEWS;
const LATER: Standing[] = ['left', 'restarted', 'sent', 'missing', 'arrived', 'unmade'];

/** All that can happen to a payment: when it can, how the payment stands then, and what happens. */
const EVENTS: Record<string, [Standing[], Standing | 'as before', () => unknown]> = {
  'is left': [['open'], 'left', () => leave()],
  'loses its page': [['open'], 'restarted', () => restart()],
  'is sent': [['open', 'left', 'restarted'], 'sent', () => answer({ txHash: FIRST })],
  'is signed in time': [['open', 'restarted'], 'sent', () => answer({ signedTx })],
  'is signed too late': [['left'], 'unmade', () => answer({ signedTx })],
  'is refused': [['open', 'left', 'restarted'], 'unmade', () => answer({ refusal: '' })],
  'arrives without a word': [['left', 'restarted'], 'arrived', () => world.history.push(FIRST)],
  'goes missing': [['sent'], 'missing', () => chainSays('missing')],
  'is found again': [['missing'], 'sent', () => chainSays('waiting')],
  arrives: [['sent', 'missing'], 'arrived', () => chainSays({ hasSucceeded: true })],
  fails: [['sent', 'missing'], 'unmade', () => chainSays({ hasSucceeded: false })],
  'is cancelled': [['sent', 'missing'], 'unmade', () => chainSays('missing', 'nothing')],
  'is sped up': [['sent', 'missing'], 'arrived', () => chainSays('missing', { txHash: ANEW })],
  'is looked for': [['sent', 'missing', 'arrived', 'unmade'], 'as before', () => signIn(me)],
  'sees a restart': [LATER, 'as before', () => restart()],
  'is tried again': [LATER, 'as before', () => tryAgain()],
  'is made again': [['left', 'restarted'], 'left', () => makeAgain()],
};

/** All orders in which so much can happen. */
function* orders(length: number, standing: Standing = 'open'): Generator<string[]> {
  yield [];
  if (length === 0) return;
  for (const [name, [when, then]] of Object.entries(EVENTS)) {
    if (!when.includes(standing)) continue;
    const next = then === 'as before' ? standing : then;
    for (const rest of orders(length - 1, next)) if (rest[0] !== name) yield [name, ...rest];
  }
}

let standing: Standing;
/** What the payer has seen or read last, and what of that since it is so. */
let known: string;
let heard: string;
let faults: string[];

/** The payer taps "Pay", and reads what stands there instead. */
async function tryAgain(): Promise<boolean> {
  await read();
  const before = heard;
  const next = finishEarlierPayments({ from: MAYA, chainId: '7' });
  const isStopped = await next.then(
    () => false,
    () => true,
  );
  await read();
  const news = NEWS[standing];
  if (!isStopped && known !== news && news !== 'nothing') faults.push(`pays without "${news}"`);
  if (isStopped && known !== news) faults.push(`reads "${known}", not "${news}"`);
  if (isStopped && heard === before) faults.push(`reads "${heard}" twice`);
  return isStopped;
}

/** Lets all this happen to a payment, whose payer then pays again. */
async function play(order: readonly string[]): Promise<void> {
  await begin();
  for (const name of order) {
    const [, then = 'as before', happens] = EVENTS[name] ?? [];
    const next = then === 'as before' ? standing : then;
    // The open page shows how its payment ends.
    if (standing === 'open' && NEWS[next] !== 'unsure') known = NEWS[next];
    if (NEWS[standing] !== NEWS[next]) heard = '';
    standing = next;
    await happens?.();
    await settle();
  }
  // Nobody can pay again while the page is open.
  for (let taps = 0; standing !== 'open' && (await tryAgain()); taps += 1)
    if (taps > 2) return void faults.push('never pays');
}

it.each<[string, typeof way]>([
  ['comes back by a link', 'link'],
  ['has a session', 'session'],
])(
  'whoever pays again, from a wallet that %s, has read how the payment before stands, and once',
  async (_does, its) => {
    way = its;
    const wrong: string[] = [];
    for (const order of orders(4)) {
      // Wallets with a session send what they sign.
      if (way === 'session' && order.some((name) => name.includes('signed'))) continue;
      await play(order);
      if (faults.length > 0) wrong.push(`${order.join(', ')}: ${faults.join(', ')}`);
    }
    expect(wrong).toEqual([]);
  },
);

// The world in which this happens: a wallet, a chain, and a phone that may start the app anew.

const KEY = `0x${'a1'.repeat(32)}` as const;
const MAYA = addressOfKey(KEY) ?? '';
const transfer = { chainId: 7, gas: 21_000n, to: MAYA, value: 9n, data: '0x' } as const;
const transactionOf = (nonce: bigint) =>
  serializeTransaction({ ...transfer, nonce, fee: { gasPrice: 1n } });
const [rawTx, secondTx] = [transactionOf(5n), transactionOf(6n)];
const signedTx = signTransaction(rawTx, KEY);
const [FIRST, ANEW, SECOND] = [transactionHash(signedTx), 'anew', transactionHash(secondTx)];

const world = vi.hoisted(() => ({
  /** What the chain says of the first payment, and what stands in its place. */
  chain: 'waiting' as unknown,
  successor: undefined as unknown,
  /** The hashes that the wallet's history shows. */
  history: [] as string[],
  ask: (_state: string): Promise<SignTransactionResult> => Promise.reject(new Error('no wallet')),
}));
vi.mock('@/wallet/core/signing/signTransactionRaw', () => ({
  async signTransactionRaw(_rawTx: string, asked: { state: string; onAsking(): Promise<void> }) {
    await asked.onAsking();
    return world.ask(asked.state);
  },
}));
vi.mock('@/wallet/core/chain/chainVerdict', () => ({
  ARRIVES_WITHIN_MS: 60_000,
  chainAnswerQuery: ({ txHash }: { txHash: string }) => ({
    queryKey: [txHash],
    queryFn: async () =>
      ({ [FIRST]: world.chain, [ANEW]: { hasSucceeded: true } })[txHash] ?? 'waiting',
  }),
}));
vi.mock('./findSuccessor', () => ({
  findSuccessor: async ({ txHash }: { txHash: string }) =>
    txHash === FIRST ? world.successor : undefined,
  readNonce: async () => undefined,
}));
vi.mock('./findSentTransaction', () => ({
  readPayments: async () => undefined,
  findSentTransaction: async (_asked: object, others: string[]) =>
    world.history.find((hash) => !others.includes(hash)),
}));

const payments = createPayments({
  record: 'vorna_transfers',
  item: paymentWith({ chainId: filledText }),
  keyOf: ({ state = '' }) => state,
  send: async () => undefined,
  onRefused: () => undefined,
  amountOf: () => '9 HBR',
  payeeOf: () => 'Leo',
});
const desk = createAlertDesk(() => '');

beforeAll(async () => {
  // Loaded on demand, which may take long.
  await Promise.all([loadChecks(), loadEvm(), import('@/wallet/core/chain/broadcastSignedTx')]);
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.stubGlobal('fetch', async () => Response.json({}));
  registerThemedAlertEmitter(desk.show);
});
afterAll(() => {
  setAuth(null);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  registerThemedAlertEmitter(null);
});

async function settle() {
  for (let turn = 0; turn < 12; turn += 1) await new Promise((resolve) => setImmediate(resolve));
}

let runs = 0;
let me = '';
/** All that waits is tried again, also where the session is only renewed. */
function signIn(userId = `maya${(runs += 1)}`) {
  me = userId;
  const im = { sdkAppId: 1, userId, userSig: 's' };
  setAuth({ user: { id: userId, wallets: [] }, im, accessToken: 't' } as unknown as AuthData);
}

const pay = (isWanted: () => boolean) =>
  payWithWallet(
    payments,
    { from: MAYA, chainId: '7', ...newPaymentNote() },
    {
      ...{ expectedFrom: MAYA, walletBindSource: 'okx', loginMethod: 'okx', userId: me },
      rawTx,
      isWanted,
    },
  ).catch(() => undefined);

let way: 'link' | 'session';
let leave: () => unknown;
let answer: (said: { txHash?: string; signedTx?: string; refusal?: string }) => unknown;

/** The payer has asked their wallet, and counts on the payment. */
async function begin() {
  localStorage.clear();
  Object.assign(world, { chain: 'waiting', successor: undefined, history: [] });
  [standing, known, heard, faults] = ['open', 'paid', '', []];
  signIn();
  const payer = me;
  let isWanted = true;
  let isAwaited = true;
  await new Promise<void>((isAsked) => {
    world.ask = (state) =>
      new Promise((resolve, reject) => {
        leave = () => {
          isWanted = false;
          // What a session has asked for can't be taken back.
          if (way === 'session') return;
          isAwaited = false;
          reject(new WalletError('cancelled'));
        };
        answer = async (said) => {
          const isHeard = isAwaited && me === payer;
          if (way === 'link' || !isHeard) await storeWalletAnswer({ state, ...said });
          if (!isHeard) return applyWalletAnswers();
          if (said.refusal === undefined) resolve(said as SignTransactionResult);
          else reject(new WalletError('signCancelled'));
        };
        isAsked();
      });
    void pay(() => isWanted);
  });
}

/** An account with the same records knows what a new run of the app would know. */
async function restart() {
  const before = me;
  await settle();
  const kept = Object.entries(localStorage);
  signIn();
  for (const [key, value] of kept) localStorage.setItem(key.replace(before, me), value);
  await applyWalletAnswers();
}

function chainSays(chain: unknown, successor?: unknown) {
  vi.setSystemTime(Date.now() + 61_000);
  Object.assign(world, { chain, successor });
  // The first hash can't be found any more, whatever its payer has read.
  if (successor) heard = '';
}

/** Reads and confirms what stands on the screen. */
async function read() {
  for (let alert = desk.state.get().current; alert; alert = desk.state.get().current) {
    const { message, buttons } = alert;
    known = heard = message.includes('isn’t known') ? 'unsure' : 'paid';
    await new Promise<void>((resolve) => {
      desk.close(alert, () => {
        buttons[0]?.onPress?.();
        resolve();
      });
    });
    await settle();
  }
}

/** An equal payment is made, which the wallet's history shows, too. */
async function makeAgain() {
  while (await tryAgain());
  world.ask = async () => (way === 'session' ? { txHash: SECOND } : { signedTx: secondTx });
  world.history.push(SECOND);
  await pay(() => true);
}
