import type { LoginMethod } from '@/foundation/session/session.types';
import { errorText } from '@/foundation/errors/errorText';
import { createStore } from '@/foundation/flow/store';
import { onAccountChange } from '@/foundation/session/perAccount';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { randomHex } from '@/platform/device/random';
import { onWalletWindowChange } from '@/platform/wallets/walletApps';
import { isSameAddress } from '../activeWallet';
import { isWalletUserRejected, mayStillBePaid, WalletError } from '../walletError';
import { beginHandoff, dueAt, nextHandoff, type Handoff, type HandoffEvent } from './handoff';
import { takeLateProof } from '../binding/pendingBinding';
import { keepAnswer, takeUpAnswers } from '../payments/walletAnswers';
import { pendingLogins, takePendingLogin } from './pendingLogins';
import { endingOf, refusalOf } from './refusals';
import {
  isConnectReturn,
  readWalletReturn,
  type AddressProof,
  type HandoffKind,
  type WalletAnswer,
  type WalletApp,
  type WalletReturn,
} from './returnLinks';
import { openInWalletApp, WALLET_APPS } from './walletApps';

export interface HandoffRequest {
  app: WalletApp;
  kind: HandoffKind;
  page(state: string): string;
  /** Whose answer is wanted; any other address is refused by name. */
  expectedAddress?: string;
  loginMethod?: LoginMethod;
  /** By which its answer is known; a new one where the caller has noted none. */
  state?: string;
  onOpened?(): void;
}

interface Running extends HandoffRequest {
  state: string;
  handoff: Handoff;
  timer?: ReturnType<typeof setTimeout>;
  resolve(answer: WalletAnswer): void;
  reject(error: Error): void;
}

/** By state; at most one of each kind. */
const running = new Map<string, Running>();

/** The phone's own side keeps stray links of ours away from a user who is in the wallet. */
function tellPhone() {
  const newest = [...running.values()].at(-1);
  nativeMethod('setOkxWalletFlowGuard')?.(newest !== undefined, newest?.state ?? null);
}

/**
 * Sends the user to a wallet app and waits for what the wallet answers there. Every reason to stop waiting
 * ends here: an answer, a refusal, the time, the user's return without an answer, or the end of the session.
 */
export function handOff(request: HandoffRequest): Promise<WalletAnswer> {
  cancelHandoffs((kind) => kind === request.kind);
  const { state = randomHex(16) } = request;
  return new Promise((resolve, reject) => {
    const run: Running = { ...request, state, handoff: beginHandoff(Date.now()), resolve, reject };
    running.set(state, run);
    tellPhone();
    void open(run, true);
  });
}

async function open(run: Running, isFirst: boolean) {
  const { app, kind, state } = run;
  try {
    if (isFirst && kind === 'login') {
      await pendingLogins[app].write({ state, createdAt: Date.now() });
    }
    if (running.get(state) !== run) return;
    await openInWalletApp(app, run.page(state));
    send(run, { type: 'opened', at: Date.now() });
    run.onOpened?.();
  } catch (error) {
    finish(run, { type: 'ended', by: 'failure' });
    run.reject(error instanceof Error ? error : new WalletError('okxFailed'));
  }
}

function send(run: Running, event: HandoffEvent) {
  if (running.get(run.state) !== run) return;
  const before = run.handoff;
  run.handoff = nextHandoff(before, event, WALLET_APPS[run.app].patience[run.kind]);
  clearTimeout(run.timer);
  if (run.handoff.step === 'ended') {
    const { by } = run.handoff;
    finish(run, { type: 'ended', by });
    run.reject(endingOf(run, by));
    return;
  }
  if (run.handoff.step === 'opening' && before.step !== 'opening') void open(run, false);
  const wait = Math.max(0, dueAt(run.handoff) - Date.now());
  run.timer = setTimeout(() => send(run, { type: 'tick', at: Date.now() }), wait);
}

function finish(run: Running, event: HandoffEvent & { type: 'ended' }) {
  clearTimeout(run.timer);
  running.delete(run.state);
  tellPhone();
  // Whoever looks back at the app for a moment may still approve.
  const mayBeProved = event.by === 'noAnswer';
  if (run.kind === 'login' && !mayBeProved) void takePendingLogin(run.app, run.state);
}

function settle(run: Running, answer: WalletAnswer) {
  finish(run, { type: 'ended', by: 'answer' });
  const { expectedAddress } = run;
  if (answer.type === 'refused') return run.reject(refusalOf(run, answer));
  const walletAddress = 'walletAddress' in answer ? answer.walletAddress : undefined;
  if (expectedAddress && walletAddress && !isSameAddress(expectedAddress, walletAddress)) {
    const refusal = { type: 'refused', code: 'address_mismatch', isUnknown: false } as const;
    return run.reject(refusalOf(run, { ...refusal, walletAddress, expectedAddress }));
  }
  run.resolve(answer);
}

export function cancelHandoffs(isMeant: (kind: HandoffKind) => boolean = () => true): void {
  for (const run of [...running.values()]) {
    if (isMeant(run.kind)) send(run, { type: 'ended', by: 'cancelled' });
  }
}

// ---- answers that nobody waits for ----

/** A sign-in whose answer came to a restarted app; the sign-in page takes it. */
export const returnedLogin = createStore<{ app: WalletApp; proof: AddressProof } | null>(null);

async function takeLate({ app, kind, state, answer }: WalletReturn): Promise<void> {
  bounceBack();
  if (kind === 'sign') return takeUpAnswers();
  if (kind === 'bind' && answer.type === 'proved') return takeLateProof(state, answer);
  if (kind !== 'login' || !(await takePendingLogin(app, state))) return;
  if (answer.type === 'proved') returnedLogin.set({ app, proof: answer });
}

const BOUNCE_BACK_MS = 8000;

/** A link of an earlier hand-off has pulled the user out of the wallet: they go back there. */
function bounceBack() {
  const isInWallet = [...running.values()].some(
    ({ handoff }) => handoff.step === 'away' && Date.now() - handoff.startedAt <= BOUNCE_BACK_MS,
  );
  if (isInWallet) nativeMethod('moveTaskToBackground')?.();
}

/** What must outlast this run of the app; nothing where the wallet can't say whether it has paid. */
function verdictOf({ app, kind, state, answer }: WalletReturn) {
  if (kind !== 'sign') return undefined;
  if (answer.type === 'signed') return { signedTx: answer.signedTx, txHash: answer.txHash };
  const error = answer.type === 'refused' && refusalOf({ app, kind, state }, answer);
  if (!error || mayStillBePaid(error)) return undefined;
  return { refusal: isWalletUserRejected(error) ? '' : errorText(error, 'walletError.signFailed') };
}

/** False for a link that is no wallet's return. A return counts once, for the hand-off that it names. */
export async function takeWalletReturn(url: string): Promise<boolean> {
  const back = readWalletReturn(url);
  if (!back) return isConnectReturn(url);
  const { kind, state, answer } = back;
  const verdict = verdictOf(back);
  if (verdict) await keepAnswer({ state, ...verdict });
  const run = running.get(state);
  if (run && run.app === back.app && run.kind === kind) settle(run, answer);
  else await takeLate(back);
  return true;
}

onWalletWindowChange((type) => {
  for (const run of [...running.values()]) send(run, { type, at: Date.now() });
});

// Whoever signs in or out has decided: nothing that was begun before may still come true.
onAccountChange((how) => {
  if (how === 'restored') return;
  cancelHandoffs();
  returnedLogin.set(null);
  for (const record of Object.values(pendingLogins)) void record.remove();
});
