import * as Address from 'ox/Address';
import * as Hash from 'ox/Hash';
import * as Secp256k1 from 'ox/Secp256k1';
import * as Eip1559 from 'ox/TxEnvelopeEip1559';
import * as Legacy from 'ox/TxEnvelopeLegacy';

export type Hex = `0x${string}`;

export type NetworkFee =
  { maxFeePerGas: bigint; maxPriorityFeePerGas: bigint } | { gasPrice: bigint };

/** A payment as every EVM chain understands it, without its signature. */
export interface EvmTransaction {
  chainId: number;
  nonce: bigint;
  gas: bigint;
  /** Undefined where a contract is made. */
  to?: string;
  value: bigint;
  data: Hex;
  fee: NetworkFee;
}

export const isHex = (text: string): text is Hex => /^0x[0-9a-f]*$/i.test(text);

/** The address with a checksum in its upper and lower case; undefined for an invalid one. */
export function checksumAddress(text: string): Hex | undefined {
  const address = text.trim();
  // An address in mixed case must have a correct checksum.
  const isPlain = /^0x([0-9a-f]{40}|[0-9A-F]{40})$/.test(address);
  return Address.validate(address, { strict: !isPlain }) ? Address.checksum(address) : undefined;
}

const isEip1559 = (serialized: Hex): serialized is Eip1559.Serialized =>
  serialized.startsWith(Eip1559.serializedType);

function envelopeOf({ fee, to, ...rest }: EvmTransaction) {
  const envelope = { ...rest, ...(to && { to: Address.checksum(to) }) };
  return 'gasPrice' in fee
    ? Legacy.from({ ...envelope, ...fee })
    : Eip1559.from({ ...envelope, ...fee });
}

export function serializeTransaction(transaction: EvmTransaction): Hex {
  const envelope = envelopeOf(transaction);
  return envelope.type === 'legacy' ? Legacy.serialize(envelope) : Eip1559.serialize(envelope);
}

/** Reads a signed or unsigned transaction; fails for any text that is none. */
export function readTransaction(serialized: Hex): EvmTransaction & { sender?: Hex } {
  const envelope = isEip1559(serialized)
    ? Eip1559.deserialize(serialized)
    : Legacy.deserialize(serialized);
  const { chainId = 0, nonce = 0n, gas = 0n, to, value = 0n, data = '0x' } = envelope;
  const fee =
    envelope.type === 'legacy'
      ? { gasPrice: envelope.gasPrice ?? 0n }
      : {
          maxFeePerGas: envelope.maxFeePerGas ?? 0n,
          maxPriorityFeePerGas: envelope.maxPriorityFeePerGas ?? 0n,
        };
  const transaction = { chainId, nonce, gas, to: to ?? undefined, value, data, fee };
  const { r, s, yParity } = envelope;
  if (r === undefined || s === undefined || yParity === undefined) return transaction;
  // Signed over the whole envelope, which may have fields that are left out here.
  const payload =
    envelope.type === 'legacy' ? Legacy.getSignPayload(envelope) : Eip1559.getSignPayload(envelope);
  const sender = Secp256k1.recoverAddress({ payload, signature: { r, s, yParity } });
  return { ...transaction, sender };
}

/** The name under which every node knows a signed transaction. */
export const transactionHash = (signed: Hex): Hex => Hash.keccak256(signed);

export function signTransaction(unsigned: Hex, privateKey: Hex): Hex {
  const envelope = envelopeOf(readTransaction(unsigned));
  const signature = Secp256k1.sign({ payload: Hash.keccak256(unsigned), privateKey });
  return envelope.type === 'legacy'
    ? Legacy.serialize(envelope, { signature })
    : Eip1559.serialize(envelope, { signature });
}

/** Undefined for an invalid private key. */
export function addressOfKey(privateKey: Hex): Hex | undefined {
  try {
    return Address.fromPublicKey(Secp256k1.getPublicKey({ privateKey }), { checksum: true });
  } catch {
    return undefined;
  }
}
