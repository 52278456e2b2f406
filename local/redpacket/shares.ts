import { randomInt } from 'node:crypto';

/** Random amounts are multiples of a step, with so many steps for each share: luck has room, and amounts stay short. */
const STEPS = 1000n;

/** Equal shares, in the smallest unit; the first ones get one more where the total can't be divided. */
export function splitEvenly(total: bigint, count: number): bigint[] {
  const [share, rest] = [total / BigInt(count), total % BigInt(count)];
  return Array.from({ length: count }, (_, place) => share + (BigInt(place) < rest ? 1n : 0n));
}

/** Random shares that add up to the total: each at least something, and at most twice the mean of what is left. */
export function splitByLuck(total: bigint, count: number, random = randomInt): bigint[] {
  let step = 1n;
  while (total / (step * 10n) >= STEPS * BigInt(count)) step *= 10n;
  let left = Number(total / step);
  const shares = Array.from({ length: count }, (_, place) => {
    const others = count - place - 1;
    if (others === 0) return BigInt(left) * step;
    const most = Math.min(Math.floor((2 * left) / (others + 1)), left - others);
    const share = random(1, most + 1);
    left -= share;
    return BigInt(share) * step;
  });
  const last = count - 1;
  shares[last] = (shares[last] ?? 0n) + (total % step);
  return shares;
}
