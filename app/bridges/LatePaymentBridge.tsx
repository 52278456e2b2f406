import { useEffect } from 'react';
import { onForeground } from '@/platform/device/appState';

async function retry() {
  const { retryLatePayments } = await import('@/wallet/core/signing/lateSignatures');
  await retryLatePayments();
}

/** Finishes payments that were signed while their page, or the network, was gone. */
export function LatePaymentBridge() {
  useEffect(() => {
    const tryAgain = () =>
      void retry().catch((error: unknown) => console.warn('[wallet] late payment:', String(error)));
    tryAgain();
    return onForeground(tryAgain);
  }, []);
  return null;
}
