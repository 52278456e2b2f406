import type { Account } from '@/local/accounts/accounts';

interface Details {
  errorCode?: string;
  userStatus?: string;
  appealToken?: string;
}

/** An answer that is no success: an HTTP status and words for the user. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly status: number,
    message: string,
    readonly details: Details = {},
  ) {
    super(message);
  }
}

export function requireActive(account: Account): Account {
  if (account.status === 'active') return account;
  throw new Refusal(403, 'This account is not in use', {
    errorCode: `USER_${account.status.toUpperCase()}`,
    userStatus: account.status,
  });
}
