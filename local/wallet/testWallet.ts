import { concat, keccak256, toBytes, toHex, type Hex } from 'viem';
import { generatePrivateKey, privateKeyToAccount, type PrivateKeyAccount } from 'viem/accounts';
import { solanaAccount } from '@/local/accounts/solana';
import { loadOrCreateSecret } from '@/local/store/secretFile';

export type TestWallet = ReturnType<typeof openTestWallet>;

/**
 * The wallet of this machine: it really signs. It holds an account for each wallet app that it stands for,
 * and one for each of the people who live here.
 */
export function openTestWallet(dataFolder: string) {
  const secret = loadOrCreateSecret(dataFolder, 'test-wallet-key', generatePrivateKey) as Hex;
  const accounts = new Map<string, PrivateKeyAccount>();
  const accountOf = (name: string): PrivateKeyAccount => {
    const known = accounts.get(name);
    if (known) return known;
    const key = name === 'okx' ? secret : keccak256(concat([secret, toHex(name)]));
    const account = privateKeyToAccount(key);
    accounts.set(name, account);
    return account;
  };
  const onSolana = new Map<string, ReturnType<typeof solanaAccount>>();
  const solanaAccountOf = (name: string) => {
    const key = () => toBytes(keccak256(concat([secret, toHex(`solana ${name}`)])));
    const account = onSolana.get(name) ?? solanaAccount(key());
    onSolana.set(name, account);
    return account;
  };
  return { accountOf, solanaAccountOf };
}
