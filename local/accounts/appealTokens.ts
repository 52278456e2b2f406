import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Account, Accounts } from './accounts';

const GOOD_FOR_MS = 30 * 60_000;

/** Tokens with which banned people, who can't sign in, may appeal for half an hour. */
export function createAppealTokens(accounts: Accounts) {
  const key = randomBytes(32);
  const sign = (words: string) => createHmac('sha256', key).update(words).digest('base64url');
  return {
    issue({ id }: Account): string {
      const words = `${id}.${Date.now() + GOOD_FOR_MS}`;
      return `${words}.${sign(words)}`;
    },
    accountOf(token: string): Account | undefined {
      const [id = '', end = '', signature = ''] = token.split('.');
      const given = Buffer.from(signature);
      const right = Buffer.from(sign(`${id}.${end}`));
      const isRight = given.length === right.length && timingSafeEqual(given, right);
      return isRight && Number(end) > Date.now() ? accounts.byId(Number(id)) : undefined;
    },
  };
}
