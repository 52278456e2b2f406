import { hexToBigInt, hexToBytes, isHex, type Hex } from 'viem';
import { z } from 'zod';
import { createFairQueue } from '@/local/api/turns';
import type { LocalChains } from '@/local/chain/localChains';
import type { TestWallet } from './testWallet';

const hex = z.custom<Hex>((value) => typeof value === 'string' && isHex(value));
const amount = hex.transform((value) => hexToBigInt(value));
const transactionForm = z.object({
  to: hex,
  value: amount.default(0n),
  data: hex.optional(),
  nonce: hex.transform(Number),
  gas: amount,
  chainId: hex.transform(Number),
  gasPrice: amount.optional(),
  maxFeePerGas: amount.optional(),
  maxPriorityFeePerGas: amount.optional(),
});
const requestForm = z.object({
  method: z.string(),
  params: z.array(z.unknown()).default([]),
  /** The name of the account that signs. */
  account: z.string().max(40).default('okx'),
});

/** A refusal with one of the codes that all wallets use. */
export class WalletRefusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/** Handles requests to the test wallet that its owner has approved; its page asks them before. */
export function createWalletRequests(
  wallet: TestWallet,
  chains: LocalChains,
  endow?: (account: string) => Promise<void>,
) {
  const sign = (account: string, given: unknown) => {
    const { gasPrice, maxFeePerGas, maxPriorityFeePerGas, ...rest } = transactionForm.parse(given);
    return wallet
      .accountOf(account)
      .signTransaction(
        gasPrice === undefined
          ? { ...rest, type: 'eip1559', maxFeePerGas, maxPriorityFeePerGas }
          : { ...rest, type: 'legacy', gasPrice },
      );
  };
  /** Queues requests: to sign takes milliseconds, and any page may ask for hundreds at once. */
  const beginRequest = createFairQueue();
  return async (body: unknown): Promise<unknown> => {
    const { method, params, account } = requestForm.parse(body);
    await beginRequest(account);
    const [first] = params;
    switch (method) {
      case 'wallet_switchEthereumChain': {
        const { chainId } = z.object({ chainId: hex }).parse(first);
        if (!(await chains.open()).has(Number(chainId))) {
          throw new WalletRefusal(4902, 'Unrecognized chain ID');
        }
        return null;
      }
      case 'personal_sign': {
        const text = z.string().parse(first);
        const message = isHex(text) ? { raw: text } : text;
        // The wallet signs also where its networks can't run; then a new account begins without money.
        await endow?.(account).catch((error: unknown) =>
          console.warn(`The account ${account} begins without money:`, String(error)),
        );
        return wallet.accountOf(account).signMessage({ message });
      }
      case 'solana_signMessage':
        return wallet.solanaAccountOf(account).sign(hexToBytes(hex.parse(first)));
      case 'eth_signTransaction':
        return sign(account, first);
      case 'eth_sendTransaction': {
        const { chainId } = transactionForm.parse(first);
        const chain = (await chains.open()).get(chainId);
        if (!chain) throw new WalletRefusal(4902, 'Unrecognized chain ID');
        return chain.sendForAnybody(await sign(account, first), account);
      }
      default:
        throw new WalletRefusal(4200, `${method} is not supported`);
    }
  };
}
