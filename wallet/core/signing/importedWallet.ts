import { anyText, secretRecord } from '@/foundation/storage/storedRecord';
import { addressOfKey, isHex, signTransaction, type Hex } from '@/platform/wallets/evm';
import { isSameAddress } from '@/wallet/core/activeWallet';

/** Keys that earlier versions have left on the phone: by wallet, by user, and one for all. */
const keyFor = (whose?: string) => secretRecord('vorna_imported_wallet_privkey', anyText, whose);

/** The private key of this wallet, when the phone holds it. */
export async function findImportedPrivateKey(
  userId: string,
  address: string,
): Promise<Hex | undefined> {
  const places = [`wallet:${address.trim().toLowerCase()}`, userId.trim(), undefined];
  for (const place of places) {
    const text = (await keyFor(place).read())?.trim();
    if (!text) continue;
    const key = text.startsWith('0x') ? text : `0x${text}`;
    if (isHex(key) && isSameAddress(addressOfKey(key), address)) return key;
  }
  return undefined;
}

export async function signTransactionWithImportedWallet(
  rawTx: Hex,
  userId: string,
  address: string,
): Promise<Hex | undefined> {
  const key = await findImportedPrivateKey(userId, address);
  return key && signTransaction(rawTx, key);
}
