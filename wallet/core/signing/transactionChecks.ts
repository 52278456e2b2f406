import type { LoginMethod } from '@/foundation/session/session.types';
import { isHex, readTransaction, type EvmTransaction, type Hex } from '@/platform/wallets/evm';
import { buildWalletAddressMismatchError } from '@/wallet/core/addressMismatch';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { WalletError } from '@/wallet/core/walletError';

const hex = (value: bigint | number) => `0x${value.toString(16)}`;

/** A transaction in the form in which wallets are asked for it; the pages of wallet apps read it too. */
export function buildSignTxParams(rawTx: Hex, from: string) {
  const { to = '', data, value, nonce, gas, chainId, fee } = readTransaction(rawTx);
  return {
    from: from.trim(),
    to,
    data,
    value: hex(value),
    nonce: hex(nonce),
    gas: hex(gas),
    chainId: hex(chainId),
    ...('gasPrice' in fee
      ? { gasPrice: hex(fee.gasPrice) }
      : {
          type: '0x2',
          maxFeePerGas: hex(fee.maxFeePerGas),
          maxPriorityFeePerGas: hex(fee.maxPriorityFeePerGas),
        }),
  };
}

const isSamePayment = (one: EvmTransaction, other: EvmTransaction) =>
  one.chainId === other.chainId &&
  isSameAddress(one.to, other.to) &&
  one.value === other.value &&
  one.data.toLowerCase() === other.data.toLowerCase();

/**
 * Refuses a signed transaction that differs from the requested one or has another signer. Fees and nonce are the
 * wallet's to choose.
 */
export function verifySignedTransaction(
  rawTx: string,
  signedTx: string,
  expectedFrom: string,
  loginMethod?: LoginMethod,
): Hex {
  const signed = signedTx.trim();
  if (!isHex(signed) || !isHex(rawTx)) throw new WalletError('changedTransaction');
  let returned;
  try {
    returned = readTransaction(signed);
  } catch (error) {
    throw new WalletError('changedTransaction', {}, error);
  }
  if (!returned.sender || !isSamePayment(readTransaction(rawTx), returned)) {
    throw new WalletError('changedTransaction');
  }
  if (!isSameAddress(returned.sender, expectedFrom)) {
    throw buildWalletAddressMismatchError({
      bound: expectedFrom,
      active: returned.sender,
      loginMethod,
    });
  }
  return signed;
}
