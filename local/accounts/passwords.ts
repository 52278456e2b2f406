import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { Refusal } from '@/local/api/answers';
import { createTurnOrder } from '@/local/api/turns';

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
/** Of one address and errand: a whole network may sign in again at the same moment. */
const MOST_OF_ADDRESS = 300;
/** Of one device, so that nobody takes the room of all others. */
const MOST_OF_DEVICE = 20;

export interface Caller {
  address?: string;
  /** As it names itself: one address may have any number of them. */
  device?: string;
  /** Whoever names no account is most likely guessing. */
  errand?: 'signIn' | 'signUp' | 'guess';
}

let running = 0;
const inLine = createTurnOrder<() => void>();
const guessing = createTurnOrder<() => void>();

/** Addresses take turns first, then what they want, then their devices; guesses wait for everybody else. */
async function derive(
  password: string,
  salt: Buffer,
  { address = '', device = '', errand = 'signIn' }: Caller,
): Promise<Buffer> {
  const line = errand === 'guess' ? guessing : inLine;
  if (running < AT_ONCE) running += 1;
  else {
    const isFull =
      line.count([address, errand]) >= MOST_OF_ADDRESS ||
      line.count([address, errand, device]) >= MOST_OF_DEVICE;
    if (isFull) throw tooManyTries();
    await new Promise<void>((begin) => line.add([address, errand, device], begin));
  }
  try {
    return await deriveNow(password, salt, KEY_LENGTH);
  } finally {
    const next = inLine.next() ?? guessing.next();
    if (next) next();
    else running -= 1;
  }
}

export async function hashPassword(password: string, caller: Caller = {}): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, caller);
  return `${salt.toString('hex')}:${key.toString('hex')}`;
}

export async function isPassword(
  password: string,
  hash: string,
  caller: Caller = {},
): Promise<boolean> {
  const [salt = '', key = ''] = hash.split(':');
  const expected = Buffer.from(key, 'hex');
  if (expected.length !== KEY_LENGTH) return false;
  return timingSafeEqual(await derive(password, Buffer.from(salt, 'hex'), caller), expected);
}
