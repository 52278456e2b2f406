import * as z from 'zod/mini';
import { asFilledText, asIdText } from '@/foundation/api/records';
import {
  anyValue,
  filledText,
  id,
  transformed,
  maybeTextOrNumber,
  type Schema,
  text,
  textOrNumber,
} from '@/foundation/schemas/schemas';

/** Stands for a chain's own coin, which has no contract. */
export const NATIVE_TOKEN = 'native';

/** Chain id, a colon and the token's address in lower case: the same for every spelling of a token. */
export type TokenKey = `${string}:${string}`;

export interface TokenRef {
  chainId: string;
  tokenAddress: string;
}

export interface NftRef {
  chainId: string;
  contractAddress: string;
  tokenId: string;
}

const NATIVE_FORM = /^(|native|0xe{40})$/i;

export const isNativeToken = (address: string | null | undefined): boolean =>
  NATIVE_FORM.test((address ?? '').trim());

/** The checksum, which not everybody writes, is tested when a payment is built. */
export const isValidEvmAddress = (text: string): boolean => /^0x[0-9a-f]{40}$/i.test(text.trim());

/** The name under which a chain knows a payment. */
export const isTransactionHash = (text: string): boolean => /^0x[0-9a-f]{64}$/i.test(text);

/** The address as the servers know it. */
export const normalizeTokenAddressForApi = (address: string | null | undefined): string =>
  isNativeToken(address) ? NATIVE_TOKEN : (address ?? '').trim().toLowerCase();

export const tokenKeyOf = ({ chainId, tokenAddress }: TokenRef): TokenKey =>
  `${chainId}:${normalizeTokenAddressForApi(tokenAddress)}`;

/** A web page or nothing: other people write these links, and the app opens them. */
export function asWebLink(value: unknown): string | null {
  const link = asFilledText(value)?.trim() ?? '';
  const whole = link.startsWith('//') ? `https:${link}` : link;
  return /^https?:\/\/[^/]/i.test(whole) ? whole : null;
}

/** Some logo hosts write their image options into the path, where they lead nowhere. */
export function normalizeTokenLogoUrl(value: unknown): string | null {
  const link = asWebLink(value);
  if (!link) return null;
  return link
    .replace(/(\.(?:png|jpe?g|webp|gif|svg))\/type=/i, '$1?type=')
    .replace(/\/type=([^?&/]+)/, '?type=$1');
}

const MOST_DECIMALS = 36;

function asDecimals(value: unknown): number | null {
  const text = asIdText(value);
  const decimals = /^\d{1,2}$/.test(text) ? Number(text) : undefined;
  return decimals !== undefined && decimals <= MOST_DECIMALS ? decimals : null;
}

export const webLink = transformed(anyValue, asWebLink);
export const logoLink = transformed(anyValue, normalizeTokenLogoUrl);
export const decimals = transformed(anyValue, asDecimals);

/** One token of a wallet. Amounts are decimal text, never numbers. */
export interface TokenBalance extends TokenRef {
  chainIndex: string;
  symbol: string;
  name: string;
  /** Null if unknown; such a token can be seen but not sent. */
  decimals: number | null;
  balance: string | null;
  valueUsd: string | null;
  logoUrl: string | null;
}

/** A token as every list of the wallet and of payments shows it, and as pages hand it to each other. */
export interface TokenBalanceRow extends TokenBalance {
  /** The name of its network. */
  chainLabel: string;
  walletAddress: string;
  /** The explorer's own front page. */
  explorerUrl: string | null;
}

/** A token to pay with, from one wallet. */
export interface ChatPaymentToken extends TokenRef {
  symbol: string;
  decimals: number | null;
  chainLabel: string;
  fromAddress: string;
  /** Decimal text. */
  balance: string | null;
}

export const tokenBalance = transformed(
  z.object({
    chainId: textOrNumber,
    chainIndex: textOrNumber,
    tokenAddress: textOrNumber,
    symbol: textOrNumber,
    name: textOrNumber,
    decimals,
    balance: maybeTextOrNumber,
    valueUsd: maybeTextOrNumber,
    logoUrl: logoLink,
  }),
  (sent): TokenBalance => {
    const isNative = isNativeToken(sent.tokenAddress);
    return {
      ...sent,
      chainIndex: sent.chainIndex || sent.chainId,
      tokenAddress: isNative ? NATIVE_TOKEN : sent.tokenAddress,
      name: sent.name || sent.symbol,
      decimals: isNative ? 18 : sent.decimals,
    };
  },
);

/** As it was read and kept before. */
export const tokenBalanceRow: Schema<TokenBalanceRow> = z.object({
  chainId: id,
  chainIndex: textOrNumber,
  tokenAddress: filledText,
  symbol: text,
  name: text,
  decimals,
  balance: maybeTextOrNumber,
  valueUsd: maybeTextOrNumber,
  logoUrl: logoLink,
  chainLabel: text,
  walletAddress: text,
  explorerUrl: webLink,
});
