import type { LoginMethod } from '@/foundation/session/session.types';
import { WalletError, type WalletErrorReason } from './walletError';

export const shortAddress = (address: string | undefined, { head = 8, tail = 6 } = {}) => {
  const text = address?.trim() ?? '';
  return text.length <= 14 ? text : `${text.slice(0, head)}…${text.slice(-tail)}`;
};

/** With the wallet's own address known, and without it. */
type Pair = readonly [known: WalletErrorReason, unknown: WalletErrorReason];

function mismatchReasonsFor(isBinding: boolean, loginMethod?: LoginMethod): Pair {
  if (isBinding) return ['mismatchImport', 'mismatchImportUnknown'];
  switch (loginMethod) {
    case 'walletconnect':
      return ['mismatchSession', 'mismatchSessionUnknown'];
    case 'okx':
      return ['mismatchOkxLogin', 'mismatchOkxLoginUnknown'];
    default:
      return ['mismatchTransfer', 'mismatchTransferUnknown'];
  }
}

export interface AddressMismatch {
  /** The address that the account expects. */
  bound?: string;
  /** The address that the wallet has answered with. */
  active?: string;
  /** While a wallet is being added, not while one pays. */
  isBinding?: boolean;
  loginMethod?: LoginMethod;
}

/** The error when the wallet app uses another address than the account expects. Names both where they are known. */
export function buildWalletAddressMismatchError(mismatch: AddressMismatch): WalletError {
  const [bound, active] = [shortAddress(mismatch.bound), shortAddress(mismatch.active)];
  if (!bound) return new WalletError('mismatch');
  const [known, unknown] = mismatchReasonsFor(mismatch.isBinding === true, mismatch.loginMethod);
  return new WalletError(active ? known : unknown, { bound, active });
}
