import arbitrum from '@/assets/logos/arbitrum.svg';
import base from '@/assets/logos/base.svg';
import bnbTest from '@/assets/logos/bnb-test.svg';
import bnb from '@/assets/logos/bnb.svg';
import ethereum from '@/assets/logos/ethereum.svg';
import optimism from '@/assets/logos/optimism.svg';
import polygon from '@/assets/logos/polygon.svg';
import usdc from '@/assets/logos/usdc.svg';
import usdt from '@/assets/logos/usdt.svg';
import { tokenKeyOf, type TokenRef } from '@/foundation/api/wallet/tokens';

/** By contract, never by symbol: anybody can issue a token of the same name. */
const TOKENS: Partial<Record<string, number>> = {
  '1:native': ethereum,
  '10:native': ethereum,
  '56:native': bnb,
  '97:native': bnbTest,
  '137:native': polygon,
  '8453:native': ethereum,
  '42161:native': ethereum,
  '1:0xdac17f958d2ee523a2206206994597c13d831ec7': usdt,
  '10:0x94b008aa00579c1307b0ef2c499ad98a8ce58e58': usdt,
  '56:0x55d398326f99059ff775485246999027b3197955': usdt,
  '137:0xc2132d05d31c914a87c6611c10748aeb04b58e8f': usdt,
  '42161:0xfd086bc7cd5c481dcc9c85ebe478a1c0b69fcbb9': usdt,
  '1:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48': usdc,
  '10:0x0b2c639c533813f4aa9d7837caf62653d097ff85': usdc,
  '137:0x3c499c542cef5e3811e1192ce70d8cc03d5c3359': usdc,
  '8453:0x833589fcd6edb6e08f4c7c32d4f71b54bda02913': usdc,
  '42161:0xaf88d065e77c8cc2239327c5edb3a432268e5831': usdc,
};

const CHAINS: Partial<Record<string, number>> = {
  1: ethereum,
  10: optimism,
  56: bnb,
  97: bnbTest,
  137: polygon,
  8453: base,
  42161: arbitrum,
};

/** Shown without asking the network. */
export const bundledTokenLogo = (token: TokenRef) => TOKENS[tokenKeyOf(token)];
export const bundledChainLogo = (chainId: string) => CHAINS[chainId];
