import { createPrivateKey, createPublicKey, sign, verify, type KeyObject } from 'node:crypto';
import * as Base58 from 'ox/Base58';

const KEY_BYTES = 32;
/** The DER headers of Ed25519 keys: Node reads none without them. */
const PUBLIC = Buffer.from('302a300506032b6570032100', 'hex');
const PRIVATE = Buffer.from('302e020100300506032b657004220420', 'hex');

const bytesOf = (base58: string): Uint8Array | undefined => {
  try {
    return Base58.toBytes(base58);
  } catch {
    return undefined;
  }
};

export const isSolanaAddress = (address: string): boolean =>
  /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(address) && bytesOf(address)?.length === KEY_BYTES;

/** Checks a wallet's signature, which is in Base58 like its address. */
export function isSignedBySolana(address: string, message: string, signature: string): boolean {
  const [key, signed] = [bytesOf(address), bytesOf(signature)];
  if (key?.length !== KEY_BYTES || signed?.length !== 2 * KEY_BYTES) return false;
  const wrapped = Buffer.concat([PUBLIC, key]);
  const publicKey = createPublicKey({ key: wrapped, format: 'der', type: 'spki' });
  return verify(null, Buffer.from(message), publicKey, signed);
}

const publicBytes = (key: KeyObject) =>
  createPublicKey(key).export({ format: 'der', type: 'spki' }).subarray(PUBLIC.length);

export function solanaAccount(secret: Uint8Array) {
  const wrapped = Buffer.concat([PRIVATE, secret]);
  const key = createPrivateKey({ key: wrapped, format: 'der', type: 'pkcs8' });
  return {
    address: Base58.fromBytes(publicBytes(key)),
    sign: (message: Uint8Array) => Base58.fromBytes(sign(null, message, key)),
  };
}
