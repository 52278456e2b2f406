import { formatUnits } from 'viem';

export const COIN_DECIMALS = 18;

/** The app's own form of an amount: decimal text. */
export const inUnits = (amount: string | bigint, decimals: number): string =>
  formatUnits(BigInt(amount), decimals);

/** The value in dollars, rounded to cents: it is only shown, never paid. */
export const worth = (amount: string, price: number | undefined): string | null =>
  price === undefined ? null : (Number(amount) * price).toFixed(2);
