import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { Refusal } from '@/local/api/answers';

const deriveNow = promisify(scrypt) as (
  password: string,
  salt: Buffer,
  length: number,
) => Promise<Buffer>;
const KEY_LENGTH = 32;

export const tooManyTries = () =>
  new Refusal(429, ['Too many tries. Wait a minute.', '尝试次数过多，请一分钟后再试']);

/** Each takes one of the few threads that also read files and make messages small. */
const AT_ONCE = 2;
const MOST_WAITING = 300;
/** Of one caller, so that nobody takes the room of all others. */
const MOST_OF_ONE = 20;
let running = 0;
/** Who waits: where they call from, which their client names as it likes, and whether they have an account. */
interface Caller {
  from: string;
  isKnown: boolean;
}
const waiting: (Caller & { begin(): void })[] = [];
let lastCaller = '';

/**
 * Callers take turns: behind somebody who asks for many, others wait for one. Whoever has an account goes
 * before those who only invent addresses.
 */
function nextInLine() {
  const rankOf = ({ from, isKnown }: Caller) => (isKnown ? 0 : 2) + (from === lastCaller ? 1 : 0);
  const ranks = waiting.map(rankOf);
  const [next] = waiting.splice(ranks.indexOf(Math.min(...ranks)), 1);
  lastCaller = next?.from ?? '';
  return next;
}

async function derive(password: string, salt: Buffer, caller: Caller): Promise<Buffer> {
  if (running < AT_ONCE) running += 1;
  else {
    const own = waiting.filter(({ from }) => from === caller.from).length;
    const alike = waiting.filter(({ isKnown }) => isKnown === caller.isKnown).length;
    if (own >= MOST_OF_ONE || alike >= MOST_WAITING) throw tooManyTries();
    await new Promise<void>((begin) => void waiting.push({ ...caller, begin }));
  }
  try {
    return await deriveNow(password, salt, KEY_LENGTH);
  } finally {
    const next = nextInLine();
    if (next) next.begin();
    else running -= 1;
  }
}

export async function hashPassword(password: string, from = '', isKnown = true): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, { from, isKnown });
  return `${salt.toString('hex')}:${key.toString('hex')}`;
}

export async function isPassword(
  password: string,
  hash: string,
  from = '',
  isKnown = true,
): Promise<boolean> {
  const [salt = '', key = ''] = hash.split(':');
  const expected = Buffer.from(key, 'hex');
  if (expected.length !== KEY_LENGTH) return false;
  return timingSafeEqual(
    await derive(password, Buffer.from(salt, 'hex'), { from, isKnown }),
    expected,
  );
}
