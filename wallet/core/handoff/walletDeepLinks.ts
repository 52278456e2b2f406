import { errorText } from '@/foundation/errors/errorText';
import { createStore } from '@/foundation/flow/store';
import { onAccountChange } from '@/foundation/session/perAccount';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { takeLateProof } from '@/wallet/core/binding/pendingBinding';
import { storeWalletAnswer, applyWalletAnswers } from '@/wallet/core/payments/walletAnswers';
import { isWalletUserRejected, mayStillBePaid } from '@/wallet/core/walletError';
import { answerHandoff, isInWallet } from './handoffs';
import { pendingLogins, consumePendingLogin } from './pendingLogins';
import { routeOkxSdkReturnDeepLink } from './okxConnectReturn';
import { mapWalletFlowError } from './walletFlowErrors';
import {
  parseWalletCallbackUrl,
  type WalletAnswer,
  type WalletApp,
  type WalletBridgeCallback,
} from './walletCallbackUrls';

export type LoginAnswer = Extract<WalletAnswer, { type: 'proved' | 'refused' }>;

/** The answer to a sign-in whose hand-off has ended, such as in a restarted app; the sign-in page takes it. */
export const lateLoginCallback = createStore<{ app: WalletApp; answer: LoginAnswer } | null>(null);

/** Handles a wallet's answer whose hand-off has ended. */
async function takeLateCallback({ app, kind, state, answer }: WalletBridgeCallback): Promise<void> {
  bumpBackToWallet();
  if (kind === 'sign') return applyWalletAnswers();
  if (kind === 'bind' && answer.type === 'proved') return takeLateProof(state, answer);
  if (kind !== 'login' || !(await consumePendingLogin(app, state))) return;
  if (answer.type === 'proved' || answer.type === 'refused') lateLoginCallback.set({ app, answer });
}

const BUMP_BACK_MS = 8000;

/** Sends the user back to the wallet app when a link of an earlier hand-off has pulled them out of it. */
function bumpBackToWallet() {
  if (isInWallet(BUMP_BACK_MS)) nativeMethod('moveTaskToBackground')?.();
}

/** The answer to a payment, to be stored on the device; undefined where the wallet can't say whether it has paid. */
function verdictOf({ app, kind, state, answer }: WalletBridgeCallback) {
  if (kind !== 'sign') return undefined;
  if (answer.type === 'signed') return { signedTx: answer.signedTx, txHash: answer.txHash };
  const error = answer.type === 'refused' && mapWalletFlowError({ app, kind, state }, answer);
  if (!error || mayStillBePaid(error)) return undefined;
  return { refusal: isWalletUserRejected(error) ? '' : errorText(error, 'walletError.signFailed') };
}

/** False for a link that is no wallet's return. A return counts once, for the hand-off that it names. */
export async function dispatchWalletDeepLink(url: string): Promise<boolean> {
  const back = parseWalletCallbackUrl(url);
  if (!back) return routeOkxSdkReturnDeepLink(url);
  const verdict = verdictOf(back);
  if (verdict) await storeWalletAnswer({ state: back.state, ...verdict });
  if (!answerHandoff(back)) await takeLateCallback(back);
  return true;
}

// Signing in or out forgets all pending sign-ins.
onAccountChange((how) => {
  if (how === 'restored') return;
  lateLoginCallback.set(null);
  for (const record of Object.values(pendingLogins)) void record.remove();
});
