import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import type { Hex } from 'viem';

/** The wallet behind the bridge pages of this machine: it really signs, and holds nothing. */
export function openTestWallet(dataFolder: string) {
  const file = join(dataFolder, 'test-wallet-key');
  if (!existsSync(file)) writeFileSync(file, generatePrivateKey(), { mode: 0o600 });
  return privateKeyToAccount(readFileSync(file, 'utf8') as Hex);
}
