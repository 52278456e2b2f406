import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { Refusal } from '@/local/api/answers';
import { createTurnOrder } from '@/local/api/turnOrder';

const deriveNow = promisify(scrypt) as (
  password: string,
  salt: Buffer,
  length: number,
) => Promise<Buffer>;
const KEY_LENGTH = 32;

export const tooManyTries = () =>
  new Refusal(429, ['Too many tries. Wait a minute.', '尝试次数过多，请一分钟后再试']);

/** Simultaneous derivations: each takes one of the few threads that also read files and compress messages. */
const AT_ONCE = 2;
/** Waiting derivations for one address and errand: a whole network may sign in again at the same moment. */
const MOST_OF_ADDRESS = 300;
/** Waiting derivations for one device, so that it leaves room for others. */
const MOST_OF_DEVICE = 20;

export interface Caller {
  address?: string;
  /** The fingerprint that the device sends: one address may send any number of them. */
  device?: string;
  /** A sign-in to an account that doesn't exist is a `guess`. */
  errand?: 'signIn' | 'signUp' | 'guess';
}

let running = 0;
const inLine = createTurnOrder<() => void>();
const guessing = createTurnOrder<() => void>();

/** Derives a key in turn, shared fairly by address, then errand, then device; guesses wait for all others. */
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
