import type { FastifyRequest } from 'fastify';
import type { Account } from '@/local/accounts/accounts';
import type { Sessions } from '@/local/accounts/sessions';
import type { Wallets } from '@/local/accounts/wallets';
import type { LocalContext } from '@/local/context';
import { Refusal, requireActive } from './refusal';

export type Gate = ReturnType<typeof createGate>;

/** Who is asking, and what they are told of themselves and of others. */
export function createGate({ im }: LocalContext, sessions: Sessions, wallets: Wallets) {
  const userRecord = (account: Account) => {
    const bound = wallets.of(account);
    return {
      id: account.id,
      imUserId: account.imUserId,
      name: account.name,
      email: account.email,
      walletAddress: bound.find((wallet) => wallet.isPrimary)?.walletAddress ?? null,
      wallets: bound,
      profileImage: account.profileImage,
      vornaId: account.vornaId,
      description: account.description,
      gender: account.gender,
      region: account.region,
      modifyCount: account.vornaIdChanges,
      nextModifyAvailableAt: account.vornaIdChangeableAt,
    };
  };
  return {
    sessions,
    wallets,
    userRecord,
    /** What everybody may know. */
    publicRecord: ({
      id,
      imUserId,
      name,
      vornaId,
      profileImage,
      description,
      gender,
      region,
    }: Account) => ({
      id,
      imUserId,
      name,
      vornaId,
      profileImage,
      description,
      gender,
      region,
    }),

    asking(request: FastifyRequest): Account {
      const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
      const account = token && sessions.accountOf(token);
      if (!account) throw new Refusal(401, 'Unauthorized');
      return requireActive(account);
    },

    /** What the app needs to be signed in. */
    signIn(account: Account, isNewUser = false) {
      requireActive(account);
      return {
        access_token: sessions.begin(account),
        user: userRecord(account),
        im: im.issueUserSig(account.imUserId),
        isNewUser,
      };
    },
  };
}
