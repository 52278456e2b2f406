import type { Account } from '@/local/accounts/accounts';
import type { LocalContext } from '@/local/service';
import { createCards } from './cards';
import { createCheckins } from './checkins';
import { createCommunity } from './community';
import { today } from './days';
import { createInvites } from './invites';
import { createNewbies, isNew } from './newbies';
import { createPartners } from './partners';
import { createPoints } from './points';
import { createSocialTasks } from './socialTasks';
import { createTokens, MILLION } from './tokens';

/** The task center: tasks, check-ins and invites, with the points, cards and tokens that they earn. */
export function createTasks({ store, accounts, gate, im, deeds }: LocalContext) {
  const points = createPoints(store);
  const cards = createCards(store);
  const tokens = createTokens(store, gate.wallets);
  const partners = createPartners(store);
  const community = createCommunity(im);
  const newbies = createNewbies(
    store,
    points,
    cards,
    {
      profile: ({ name, profileImage }) => !!name.trim() && !!profileImage,
      wallet: (account) =>
        gate.wallets.of(account).length + gate.wallets.payoutOf(account).length > 0,
      community: community.has,
      bind_x: partners.hasX,
    },
    (account) => invites.validate(account),
  );
  const isNewcomer = (account: Account) => isNew(account) && !newbies.hasDoneAllTasks(account);
  const invites = createInvites(store, accounts, gate.sessions, tokens, isNewcomer);
  const social = createSocialTasks(store, accounts, gate.arrivals, points);

  // People whose first message has counted: they are not looked up at every message.
  const haveSpoken = new Set<string>();
  deeds.countBy((userID, deed, about, source) => {
    if (haveSpoken.has(userID) && deed === 'message') return undefined;
    const account = accounts.byAnyId(userID);
    if (!account) return undefined;
    if (deed !== 'message') return social.rewardDeed(account, deed, about, source);
    newbies.finish(account, 'first_speak');
    haveSpoken.add(userID);
    return undefined;
  });
  store.onRollback(() => haveSpoken.clear());

  return {
    points,
    cards,
    tokens,
    partners,
    community,
    newbies,
    invites,
    social,
    checkins: createCheckins(store, points, cards),

    /** Points for having been here today; false when they were given before. */
    visit: (account: Account) => points.addEntry(account, 'visit', today(), 1),

    /** Exchanges points for tokens, one for one. A request that is repeated with its key costs nothing more. */
    exchange: (account: Account, amount: number, idempotencyKey: string) =>
      store.transaction(() => {
        points.addEntry(account, 'exchange', idempotencyKey, -amount);
        const spent = -(points.entry(account, 'exchange', idempotencyKey)?.delta ?? 0);
        tokens.addEntry(account.id, 'exchange', idempotencyKey, 'VORNA', spent * MILLION);
        return { tokenAmount: String(spent), asset: 'VORNA' };
      }),
  };
}
