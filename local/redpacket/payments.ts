import {
  decodeFunctionData,
  erc20Abi,
  keccak256,
  parseTransaction,
  recoverTransactionAddress,
  type Hex,
  type TransactionSerialized,
} from 'viem';
import { Refusal } from '@/local/api/answers';
import { NATIVE, type Transfer } from '@/local/chain/chainIndex';
import { LOGOS } from '@/local/wallet/networks';
import type { Redpacket } from './records';

/** Tokens for red packets: only known ones, since the service pays the fees for handing them out. */
export const ACCEPTED: readonly string[] = [NATIVE, ...Object.keys(LOGOS)];

export const dueOf = ({ total, deposit }: Pick<Redpacket, 'total' | 'deposit'>): bigint =>
  BigInt(total) + BigInt(deposit);

/** The chain, sender, recipient, token and amount of a signed transaction. */
async function readPayment(signedTx: Hex) {
  const raw = signedTx as TransactionSerialized;
  const { chainId, to, value = 0n, data } = parseTransaction(raw);
  const sender = (await recoverTransactionAddress({ serializedTransaction: raw })).toLowerCase();
  const place = { chain: chainId, sender };
  if (!data || data === '0x') {
    return { ...place, token: NATIVE, recipient: to?.toLowerCase(), amount: value };
  }
  const { functionName, args } = decodeFunctionData({ abi: erc20Abi, data });
  if (functionName !== 'transfer') return undefined;
  const [recipient, amount] = args;
  return { ...place, token: to?.toLowerCase(), recipient: recipient.toLowerCase(), amount };
}

/** Refuses a signed transaction that doesn't pay for this red packet, before it is sent and has to be returned. */
export async function requirePayment(packet: Redpacket, pot: string, signedTx: Hex): Promise<Hex> {
  const payment = await readPayment(signedTx).catch(() => undefined);
  const isRight =
    payment?.chain === packet.chain &&
    payment.sender === packet.payer &&
    payment.token === packet.token &&
    payment.recipient === pot &&
    payment.amount === dueOf(packet);
  if (!isRight) throw new Refusal(422, 'This transaction does not pay for the red packet');
  return keccak256(signedTx);
}

/** The outcome of a red packet's payment; undefined until the chain has it. */
export function verifyPayment(packet: Redpacket, pot: string, transfers: readonly Transfer[]) {
  const made = transfers.filter(({ chain }) => chain === packet.chain);
  if (!made.length) return undefined;
  if (made.every(({ status }) => status === 'failed')) return 'on_chain_reverted';
  const isPaid = made.some(
    ({ token, sender, recipient, amount, status }) =>
      status === 'success' &&
      token === packet.token &&
      sender === packet.payer &&
      recipient === pot &&
      BigInt(amount) === dueOf(packet),
  );
  return isPaid ? 'paid' : 'validation_failed';
}
