import type { LoginMethod } from '@/foundation/session/session.types';
import { onAccountChange } from '@/foundation/session/perAccount';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { randomHex } from '@/platform/device/random';
import { onWalletWindowChange } from '@/platform/wallets/walletApps';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { WalletError } from '@/wallet/core/walletError';
import { beginHandoff, dueAt, nextHandoff, type Handoff, type HandoffEvent } from './handoff';
import { pendingLogins, consumePendingLogin } from './pendingLogins';
import { handoffEndError, mapWalletFlowError } from './walletFlowErrors';
import type {
  HandoffKind,
  WalletAnswer,
  WalletApp,
  WalletBridgeCallback,
} from './walletCallbackUrls';
import { openWalletBrowser, WALLET_APPS } from './walletApps';

export interface HandoffRequest {
  app: WalletApp;
  kind: HandoffKind;
  page(state: string): string;
  /** The wallet address that has to answer; any other one is refused. */
  expectedAddress?: string;
  loginMethod?: LoginMethod;
  /** The id by which the wallet's answer finds this hand-off; random when left out. */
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

/** Hand-offs by state; at most one of each kind. */
const running = new Map<string, Running>();

/** Has the native side send the user back to the wallet when a stray link of ours opens the app. */
function syncWalletFlowGuard() {
  const newest = [...running.values()].at(-1);
  nativeMethod('setOkxWalletFlowGuard')?.(newest !== undefined, newest?.state ?? null);
}

/**
 * Sends the user to a wallet app and waits for its answer. The wait also ends with a refusal, the time limit, a return
 * without an answer, or the end of the session.
 */
export function handOffToWallet(request: HandoffRequest): Promise<WalletAnswer> {
  cancelHandoffs((kind) => kind === request.kind);
  const { state = randomHex(16) } = request;
  return new Promise((resolve, reject) => {
    const run: Running = { ...request, state, handoff: beginHandoff(Date.now()), resolve, reject };
    running.set(state, run);
    syncWalletFlowGuard();
    void openHandoffPage(run, true);
  });
}

async function openHandoffPage(run: Running, isFirst: boolean) {
  const { app, kind, state } = run;
  try {
    if (isFirst && kind === 'login') {
      await pendingLogins[app].write({ state, createdAt: Date.now() });
    }
    if (running.get(state) !== run) return;
    await openWalletBrowser(app, run.page(state));
    sendHandoffEvent(run, { type: 'opened', at: Date.now() });
    run.onOpened?.();
  } catch (error) {
    endHandoff(run, { type: 'ended', by: 'failure' });
    run.reject(error instanceof Error ? error : new WalletError('okxFailed'));
  }
}

function sendHandoffEvent(run: Running, event: HandoffEvent) {
  if (running.get(run.state) !== run) return;
  const before = run.handoff;
  run.handoff = nextHandoff(before, event, WALLET_APPS[run.app].patience[run.kind]);
  clearTimeout(run.timer);
  if (run.handoff.step === 'ended') {
    const { by } = run.handoff;
    endHandoff(run, { type: 'ended', by });
    run.reject(handoffEndError(run, by));
    return;
  }
  if (run.handoff.step === 'opening' && before.step !== 'opening') void openHandoffPage(run, false);
  const wait = Math.max(0, dueAt(run.handoff) - Date.now());
  run.timer = setTimeout(() => sendHandoffEvent(run, { type: 'tick', at: Date.now() }), wait);
}

function endHandoff(run: Running, event: HandoffEvent & { type: 'ended' }) {
  clearTimeout(run.timer);
  running.delete(run.state);
  syncWalletFlowGuard();
  // After a short look back at the app the user may still approve, so the pending sign-in stays.
  const mayBeProved = event.by === 'noAnswer';
  if (run.kind === 'login' && !mayBeProved) void consumePendingLogin(run.app, run.state);
}

function settleHandoff(run: Running, answer: WalletAnswer) {
  endHandoff(run, { type: 'ended', by: 'answer' });
  const { expectedAddress } = run;
  if (answer.type === 'refused') return run.reject(mapWalletFlowError(run, answer));
  const walletAddress = 'walletAddress' in answer ? answer.walletAddress : undefined;
  if (expectedAddress && walletAddress && !isSameAddress(expectedAddress, walletAddress)) {
    const refusal = { type: 'refused', code: 'address_mismatch', isUnknown: false } as const;
    return run.reject(mapWalletFlowError(run, { ...refusal, walletAddress, expectedAddress }));
  }
  run.resolve(answer);
}

export function cancelHandoffs(isMeant: (kind: HandoffKind) => boolean = () => true): void {
  for (const run of [...running.values()]) {
    if (isMeant(run.kind)) sendHandoffEvent(run, { type: 'ended', by: 'cancelled' });
  }
}

/** Hands a wallet's answer to its hand-off; false when that has ended. */
export function answerHandoff({ app, kind, state, answer }: WalletBridgeCallback): boolean {
  const run = running.get(state);
  if (!run || run.app !== app || run.kind !== kind) return false;
  settleHandoff(run, answer);
  return true;
}

/** Whether a hand-off that began so short a time ago has the user in a wallet now. */
export const isInWallet = (sinceMs: number): boolean =>
  [...running.values()].some(
    ({ handoff }) => handoff.step === 'away' && Date.now() - handoff.startedAt <= sinceMs,
  );

onWalletWindowChange((type) => {
  for (const run of [...running.values()]) sendHandoffEvent(run, { type, at: Date.now() });
});

// Signing in or out cancels every hand-off that was begun before.
onAccountChange((how) => {
  if (how === 'restored') return;
  cancelHandoffs();
});
