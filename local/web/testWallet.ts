import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import type { Hex } from 'viem';
import { keptSecret } from '@/local/store/secretFile';

/** The wallet behind the bridge pages of this machine: it really signs, and holds nothing. */
export function openTestWallet(dataFolder: string) {
  return privateKeyToAccount(keptSecret(dataFolder, 'test-wallet-key', generatePrivateKey) as Hex);
}
