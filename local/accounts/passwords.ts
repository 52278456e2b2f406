import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { Refusal } from '@/local/api/answers';

const deriveNow = promisify(scrypt) as (
  password: string,
  salt: Buffer,
  length: number,
) => Promise<Buffer>;
const KEY_LENGTH = 32;

/** Each takes one of the few threads that also read files and make messages small. */
const AT_ONCE = 2;
const MOST_WAITING = 300;
/** Of one caller, so that nobody takes the room of all others. */
const MOST_OF_ONE = 20;
let running = 0;
const waiting: { caller: string; begin(): void }[] = [];
let lastCaller = '';

/** Callers take turns: behind somebody who asks for many, others wait for one. */
function nextInLine() {
  const other = waiting.findIndex(({ caller }) => caller !== lastCaller);
  const [next] = waiting.splice(Math.max(0, other), 1);
  lastCaller = next?.caller ?? '';
  return next;
}

async function derive(password: string, salt: Buffer, caller: string): Promise<Buffer> {
  if (running < AT_ONCE) running += 1;
  else {
    const own = waiting.filter((one) => one.caller === caller).length;
    if (own >= MOST_OF_ONE || waiting.length >= MOST_WAITING) {
      throw new Refusal(429, 'Too many tries. Wait a minute.');
    }
    await new Promise<void>((begin) => void waiting.push({ caller, begin }));
  }
  try {
    return await deriveNow(password, salt, KEY_LENGTH);
  } finally {
    const next = nextInLine();
    if (next) next.begin();
    else running -= 1;
  }
}

/** `caller` tells who waits: where they call from. */
export async function hashPassword(password: string, caller = ''): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${(await derive(password, salt, caller)).toString('hex')}`;
}

export async function isPassword(password: string, hash: string, caller = ''): Promise<boolean> {
  const [salt = '', key = ''] = hash.split(':');
  const expected = Buffer.from(key, 'hex');
  if (expected.length !== KEY_LENGTH) return false;
  return timingSafeEqual(await derive(password, Buffer.from(salt, 'hex'), caller), expected);
}
