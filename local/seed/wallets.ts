/*
 * Gives the seeded people wallets and a year of payments on two local chains. bindWallets ties
 * accounts to addresses; writeWalletPast returns the function that fills the chains, first with
 * gifts from the faucet, then payment by payment, and at last with gifts for the accounts of the
 * wallet apps. Transactions are signed in the order in which they enter the blocks, since a
 * sender's numbers must rise without a gap on each chain. hashOfNewestPayment signs the same
 * payments again to learn a hash without asking a chain.
 */
import {
  encodeFunctionData,
  keccak256,
  parseEther,
  parseUnits,
  type Address,
  type Hex,
} from 'viem';
import type { PrivateKeyAccount } from 'viem/accounts';
import type { Account } from '@/local/accounts/accounts';
import type { Gate } from '@/local/accounts/gate';
import { contractAbi, contracts } from '@/local/chain/contracts';
import { faucet, GAS_PRICE } from '@/local/chain/localChain';
import type { WritePast } from '@/local/chain/localChains';
import { postcardCount } from '@/local/wallet/postcards';
import type { TestWallet } from '@/local/wallet/testWallet';

/** People with a wallet, and the app that it came from. Whoever has just signed up has none. */
const OWNERS: Record<string, 'okx' | 'tokenpocket' | 'binance'> = {
  maya: 'okx',
  leo: 'tokenpocket',
  wen: 'okx',
  haoran: 'tokenpocket',
  amara: 'okx',
  tom: 'okx',
  sofia: 'tokenpocket',
  yifan: 'okx',
  noor: 'okx',
};
/** The test accounts of the wallet apps, with which new people sign in. */
const APPS = ['okx', 'tp', 'binance'];

export const HARBOR = 31337;
const MEADOW = 31338;

export function bindWallets(gate: Gate, wallet: TestWallet, people: ReadonlyMap<string, Account>) {
  for (const [key, source] of Object.entries(OWNERS)) {
    const account = people.get(key);
    // Somebody without an account is passed over; this is no error.
    if (account) gate.wallets.bind(account, wallet.accountOf(key).address, source);
  }
}

type Coin = 'HBR' | 'MDW' | 'TUSD' | 'VTC';
/**
 * The amount is decimal text, so parseUnits can turn it into whole units without the rounding of a
 * number.
 */
type Payment = readonly [daysAgo: number, from: string, to: string, amount: string, coin: Coin];

/**
 * Oldest first, on which both the times of the blocks and the numbers of the senders rely. The
 * last entry must stay the one of the notice, as hashOfNewestPayment takes it by its place.
 */
const PAYMENTS: readonly Payment[] = [
  [340, 'maya', 'leo', '0.12', 'HBR'],
  [322, 'leo', 'maya', '35', 'TUSD'],
  [301, 'wen', 'haoran', '88.88', 'TUSD'],
  [287, 'maya', 'noor', '1200', 'VTC'],
  [260, 'noor', 'maya', '0.05', 'HBR'],
  [241, 'tom', 'amara', '12.5', 'TUSD'],
  [214, 'haoran', 'wen', '0.3', 'HBR'],
  [188, 'maya', 'wen', '18.4', 'TUSD'],
  [170, 'yifan', 'wen', '420', 'VTC'],
  [151, 'leo', 'haoran', '64', 'MDW'],
  [133, 'sofia', 'maya', '250', 'MDW'],
  [120, 'maya', 'leo', '7.25', 'TUSD'],
  [96, 'amara', 'tom', '0.01', 'HBR'],
  [74, 'leo', 'maya', '900.5', 'VTC'],
  [58, 'wen', 'maya', '66.6', 'TUSD'],
  [41, 'maya', 'sofia', '0.2', 'HBR'],
  // More than Maya has: the chain has refused this payment.
  [33, 'maya', 'noor', '900000', 'TUSD'],
  [21, 'haoran', 'leo', '15', 'TUSD'],
  [12, 'noor', 'maya', '3.5', 'TUSD'],
  [6, 'maya', 'leo', '0.015', 'HBR'],
  [2, 'wen', 'leo', '10', 'TUSD'],
  // The payment that Vorna's notice to Maya is about.
  [1, 'leo', 'maya', '21.7', 'TUSD'],
];

const DAY_S = 86_400;

/** Signs one after another, so that each of an account's transactions has its own number. */
function createSigner() {
  // The next number for each chain and address, as every chain counts for itself.
  const nonces = new Map<string, number>();
  return (chainId: number, by: PrivateKeyAccount, to: Address, value: bigint, data?: Hex) => {
    const place = `${chainId}:${by.address}`;
    // The faucet begins after as many numbers as there are contracts, everybody else at 0.
    const nonce = nonces.get(place) ?? (by === faucet ? Object.keys(contracts).length : 0);
    // Raised before the signing is awaited, so calls made together cannot get the same number.
    nonces.set(place, nonce + 1);
    // A plain transfer of coins costs 21,000 gas; the call of a contract gets more room.
    const price = { type: 'legacy', gas: data ? 150_000n : 21_000n, gasPrice: GAS_PRICE } as const;
    return by.signTransaction({ chainId, nonce, to, value, data, ...price });
  };
}

function signPayments(wallet: TestWallet) {
  const sign = createSigner();
  return PAYMENTS.map(([daysAgo, from, to, amount, coin]) => {
    const chainId = coin === 'MDW' ? MEADOW : HARBOR;
    const [payer, receiver] = [wallet.accountOf(from), wallet.accountOf(to).address];
    // Undefined for HBR and MDW in spite of the cast, and this is what selects the plain transfer
    // below.
    const token = { TUSD: contracts.dollar, VTC: contracts.vorna }[coin as 'TUSD' | 'VTC'];
    // '21.7' TUSD becomes 21,700,000 units.
    const units = parseUnits(amount, coin === 'TUSD' ? 6 : 18);
    const call = { abi: contractAbi, functionName: 'transfer', args: [receiver, units] } as const;
    const raw = token
      ? sign(chainId, payer, token, 0n, encodeFunctionData(call))
      : sign(chainId, payer, receiver, units);
    return { chainId, daysAgo, raw };
  });
}

/** The hash of the payment that Vorna has told Maya of. */
export async function hashOfNewestPayment(wallet: TestWallet): Promise<Hex> {
  // All payments are signed again, not just the last, because its number depends on those before
  // it: Leo's two earlier ones on HARBOR make it 2. The same key and content give the same
  // signature, so this is also the hash of the transaction on the chain.
  return keccak256((await signPayments(wallet).at(-1)?.raw) ?? '0x');
}

/** Writes a year of payments between these people. */
export const writeWalletPast =
  (wallet: TestWallet): WritePast =>
  async (chains, since) => {
    // One signer for both rounds of gifts, so that the faucet's numbers run on.
    const sign = createSigner();
    const mint = (chainId: number, token: Address, to: Address, amount: bigint) => {
      const call = { abi: contractAbi, functionName: 'mint', args: [to, amount] } as const;
      return sign(chainId, faucet, token, 0n, encodeFunctionData(call));
    };

    const holders = [...Object.keys(OWNERS), ...APPS];
    const giftsFor = (chainId: number, name: string) => {
      const { address } = wallet.accountOf(name);
      const money = [
        sign(chainId, faucet, address, parseEther(chainId === HARBOR ? '2.5' : '1500')),
        mint(chainId, contracts.dollar, address, parseUnits('420.5', 6)),
      ];
      if (chainId !== HARBOR) return money;
      const at = holders.indexOf(name);
      // There are twelve holders, so Maya, at 0, gets the places 0 and 12, minted as 1 and 13, as
      // far as there are so many postcards. No postcard goes to two holders.
      const cards = [at, at + holders.length].filter((card) => card < postcardCount);
      return [
        ...money,
        mint(chainId, contracts.vorna, address, parseEther('5000')),
        mint(chainId, contracts.frozen, address, parseEther('77')),
        ...cards.map((card) => mint(chainId, contracts.postcards, address, BigInt(card + 1))),
      ];
    };
    const endow = async (names: readonly string[], day: number) => {
      for (const [chainId, chain] of chains) {
        const gifts = names.flatMap((name) => giftsFor(chainId, name));
        // Promise.all keeps the order of the gifts, and with it the faucet's numbers within the
        // block.
        await chain.addBlock(since + day * DAY_S, await Promise.all(gifts));
      }
    };

    await endow(Object.keys(OWNERS), 1);
    for (const { chainId, daysAgo, raw } of signPayments(wallet)) {
      // A payment of 340 days ago lands on day 25, after the gifts of day 1 from which it is paid.
      await chains.get(chainId)?.addBlock(since + (365 - daysAgo) * DAY_S, [await raw]);
    }
    // The accounts of the wallet apps are for new people, so their past begins today.
    await endow(APPS, 365);
  };
