import { formatUnits } from 'viem';

export const COIN_DECIMALS = 18;

/** The app's own form of an amount: decimal text. */
export const inUnits = (amount: string | bigint, decimals: number): string =>
  formatUnits(BigInt(amount), decimals);

/** Rounded to cents: this is what somebody reads, not what anybody pays. */
export const worth = (amount: string, price: number | undefined): string | null =>
  price === undefined ? null : (Number(amount) * price).toFixed(2);
