import { onForeground } from '@/platform/device/appState';
import { registerOtherPayments } from '@/wallet/core/transfer/otherPayments';

/** The cryptography behind it takes a phone a while to load: the first screen is drawn before. */
const FIRST_TRY_MS = 2000;

async function retry() {
  // Red packets take their answers from the same place: they must be there before it tries again.
  const { resumeFundings } = await import('./reportFunding');
  const { retryLatePayments } = await import('@/wallet/core/signing/lateSignatures');
  await retryLatePayments();
  await resumeFundings();
}

/** Finishes payments that were signed while their page, or the network, was gone. */
export function finishLatePayments(): () => void {
  const tryAgain = () =>
    void retry().catch((error: unknown) => console.warn('[wallet] late payment:', String(error)));
  const first = setTimeout(tryAgain, FIRST_TRY_MS);
  const stop = onForeground(tryAgain);
  return () => {
    clearTimeout(first);
    stop();
  };
}

/** A transfer asks for them also when nobody has opened a red packet yet. */
export const finishBeforeTransfers = (): (() => void) =>
  registerOtherPayments(async (from) => {
    const { finishEarlierFundings } = await import('./reportFunding');
    await finishEarlierFundings(from);
  });
