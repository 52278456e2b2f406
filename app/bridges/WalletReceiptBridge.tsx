/*
 * Starts `followReceipts` on mount; what it returns becomes the cleanup.
 */
import { useEffect } from 'react';
import { followReceipts } from '@/wallet/receipt/followReceipts';

export function WalletReceiptBridge() {
  useEffect(followReceipts, []);
  return null;
}
