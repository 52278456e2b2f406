import { useEffect } from 'react';
import { onForeground } from '@/platform/device/appState';

/** The cryptography behind it takes a phone a while to load: the first screen is drawn before. */
const FIRST_TRY_MS = 2000;

async function retry() {
  // Red packets take their answers from the same place: they must be there before it tries again.
  const { resumeFundings } = await import('@/redpacket/funding/reportFunding');
  const { retryLatePayments } = await import('@/wallet/core/signing/lateSignatures');
  await retryLatePayments();
  await resumeFundings();
}

/** Finishes payments that were signed while their page, or the network, was gone. */
export function LatePaymentBridge() {
  useEffect(() => {
    const tryAgain = () =>
      void retry().catch((error: unknown) => console.warn('[wallet] late payment:', String(error)));
    const first = setTimeout(tryAgain, FIRST_TRY_MS);
    const stop = onForeground(tryAgain);
    return () => {
      clearTimeout(first);
      stop();
    };
  }, []);
  return null;
}
