import type { TokenImport } from '@/foundation/api/wallet/balances';
import { isNativeToken, isValidEvmAddress, NATIVE_TOKEN } from '@/foundation/api/wallet/tokens';

export interface ImportForm {
  name: string;
  rpcUrl: string;
  chainId: string;
  symbol: string;
  tokenAddress: string;
  explorerUrl: string;
}

export const EMPTY_IMPORT: ImportForm = {
  name: '',
  rpcUrl: '',
  chainId: '',
  symbol: '',
  tokenAddress: '',
  explorerUrl: '',
};

const isWebPageOrEmpty = (text: string) => /^(https?:\/\/[^\s/?#]+\S*)?$/i.test(text.trim());

/** The request to import a token; null while a field is missing or invalid. */
export function readImportForm(form: ImportForm): TokenImport | null {
  const chainId = form.chainId.trim();
  const symbol = form.symbol.trim();
  const address = form.tokenAddress.trim();
  const isNative = isNativeToken(address);
  if (!/^\d+$/.test(chainId) || !symbol) return null;
  if (!isNative && !isValidEvmAddress(address)) return null;
  if (!isWebPageOrEmpty(form.rpcUrl) || !isWebPageOrEmpty(form.explorerUrl)) return null;
  return {
    chainId,
    tokenAddress: isNative ? NATIVE_TOKEN : address,
    symbol,
    name: form.name.trim() || symbol,
    // Those of a contract are asked of it.
    decimals: isNative ? '18' : undefined,
  };
}
