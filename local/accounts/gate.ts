import type { FastifyRequest } from 'fastify';
import { Refusal } from '@/local/api/answers';
import type { ImService } from '@/local/im/imService.types';
import type { Store } from '@/local/store/database';
import { isMuted, type Account, type Accounts } from './accounts';
import { createAppealTokens } from './appealTokens';
import { createArrivals } from './arrivals';
import { createSessions } from './sessions';
import { createWallets } from './wallets';

const tokenOf = ({ headers }: FastifyRequest) =>
  /^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1] ?? '';

/** Phones know this refusal by "muted from" and 禁言. */
export const MUTED = [
  'You are muted from posting and going live for now. See Settings → Help & feedback.',
  '你已被禁言，暂时不能发布内容和直播，详情见「设置 → 帮助与反馈」。',
] as const;

export type Gate = ReturnType<typeof createGate>;

/** Checks who is signed in, for all routes, and makes the account records that they answer with. */
export function createGate(store: Store, accounts: Accounts, im: ImService, dataFolder: string) {
  const sessions = createSessions(store, accounts);
  const wallets = createWallets(store, dataFolder);
  const arrivals = createArrivals(store);
  const appealTokens = createAppealTokens(accounts);

  const requireActive = (account: Account): Account => {
    const { id, status, suspendedUntil } = account;
    if (status === 'active') return account;
    const isBanned = status === 'suspended' && suspendedUntil !== null;
    if (isBanned && suspendedUntil <= Date.now()) {
      return accounts.update(id, { status: 'active', suspendedUntil: null });
    }
    throw new Refusal(403, 'This account is not in use', {
      errorCode: `USER_${status.toUpperCase()}`,
      userStatus: status,
      appealToken: isBanned ? appealTokens.issue(account) : undefined,
    });
  };
  /**
   * A key for the caller, to share the service fairly: the same for all sessions of an account. Undefined for a
   * sign-in that isn't valid.
   */
  const callerOf = (authorization: string): string | undefined => {
    const token = authorization.replace(/^Bearer /, '');
    const account = sessions.accountOf(token);
    if (account) return account.imUserId;
    const [userId = '', userSig = ''] = token.split(':');
    try {
      im.authenticate({ sdkAppId: im.sdkAppId, userId, userSig });
      return `files of ${userId}`;
    } catch {
      return undefined;
    }
  };
  const requireAccount = (request: FastifyRequest): Account => {
    const account = sessions.accountOf(tokenOf(request));
    if (!account) throw new Refusal(401, 'Unauthorized');
    return requireActive(account);
  };
  /** Refuses muted accounts too, and counts the request against their disk quota. */
  const requireUnmutedAccount = (request: FastifyRequest): Account => {
    const account = requireAccount(request);
    store.diskQuota.take(account.imUserId, Number(request.headers['content-length'] ?? 0));
    if (!isMuted(account)) return account;
    throw new Refusal(403, MUTED);
  };
  const userRecord = (account: Account) => {
    const bound = wallets.of(account);
    return {
      id: account.id,
      imUserId: account.imUserId,
      name: account.name,
      email: account.email,
      walletAddress: bound.find((wallet) => wallet.isPrimary)?.walletAddress ?? null,
      wallets: [...bound, ...wallets.payoutOf(account)],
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
    arrivals,
    userRecord,
    /** The public part of an account. */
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

    callerOf,
    requireAccount,
    requireUnmutedAccount,
    appealTokens,
    /** Credentials for the chat service, valid as long as the caller's session. */
    credentials: (request: FastifyRequest) =>
      im.issueUserSig(requireAccount(request).imUserId, sessions.secondsLeft(tokenOf(request))),

    /** Begins a session; gives its access token, the account's record and the chat credentials. */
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
