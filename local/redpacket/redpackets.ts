import { randomBytes } from 'node:crypto';
import { parseUnits, type Hex } from 'viem';
import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import { NATIVE, type ChainTransaction, type Transfer } from '@/local/chain/chainIndex';
import { ChainError } from '@/local/chain/nodeProgram';
import { COIN_PAYMENT_FEE } from '@/local/chain/payer';
import type { LocalContext } from '@/local/service';
import { createAnnouncements } from './announcements';
import { verifyPayment, requirePayment } from './payments';
import { createPayouts } from './payouts';
import { claimIdOf, type Redpacket, type Share } from './records';
import { splitByLuck, splitEvenly } from './shares';
import { createStrayPayments } from './strayPayments';

const OPEN_MS = 24 * 3_600_000;
/** Red packets of one giver whose payments the network doesn't know yet: each is looked after until it does. */
const MOST_PAYING = 30;

const SENT = 'FROM redpackets WHERE creator = ? AND fundHash IS NOT NULL';
const RECEIVED = 'FROM redpacket_shares WHERE claimer = ?';

const NO_WALLET = [
  'Add a wallet in “My wallet” first: the money goes there.',
  '请先在「我的钱包」添加钱包，红包会存入其中',
] as const;

type Given = 'type' | 'count' | 'chatType' | 'chatId' | 'coverText' | 'target' | 'targetNickname';
type Fixed = 'payer' | 'chain' | 'token' | 'symbol' | 'decimals';
export type Order = Pick<Redpacket, Given | Fixed> & { amount: string };

/** Red packets from their quote to the last unit that is paid out. */
export function createRedpackets(context: LocalContext) {
  const { store, accounts, gate, chains, im, settings } = context;
  const payouts = createPayouts(store, chains, settings.dataFolder);
  const announcer = createAnnouncements(context);

  const find = (id: string) => store.get<Redpacket>('SELECT * FROM redpackets WHERE id = ?', id);
  const sharesOf = (id: string) =>
    store.all<Share>('SELECT * FROM redpacket_shares WHERE packet = ? ORDER BY place', id);
  const requireRedpacket = (id: string) => {
    const packet = find(id);
    return packet ?? refuse(404, 'There is no such red packet');
  };
  const refuse = (...why: ConstructorParameters<typeof Refusal>): never => {
    throw new Refusal(...why);
  };
  /** Changes the status; false when the red packet has left the state `from` already. */
  const changeStatus = (id: string, from: Redpacket['status'], to: Redpacket['status']) =>
    store.run('UPDATE redpackets SET status = ? WHERE id = ? AND status = ?', to, id, from)
      .changes > 0;

  function create(creator: Account, { amount, ...order }: Order): Redpacket {
    const isCoin = order.token === NATIVE;
    const [, fraction = ''] = amount.split('.');
    const total = fraction.length > order.decimals ? 0n : parseUnits(amount, order.decimals);
    if (total < BigInt(order.count)) refuse(400, ['This amount can’t be shared', '该金额无法分配']);
    im.requireCanWrite(
      creator.imUserId,
      order.chatType === 'group' ? { group: order.chatId } : { user: order.chatId },
    );
    const packet: Redpacket = {
      ...order,
      id: randomBytes(12).toString('hex'),
      creator: creator.id,
      total: String(total),
      // The fees for paying out coins; those for tokens are paid by the service.
      deposit: isCoin ? String(BigInt(order.count) * COIN_PAYMENT_FEE) : '0',
      refund: null,
      status: 'created',
      fundHash: null,
      fundNonce: null,
      createdAt: Date.now(),
      expiresAt: Date.now() + OPEN_MS,
    };
    const columns = Object.keys(packet);
    store.run(
      `INSERT INTO redpackets (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
      ...Object.values(packet),
    );
    return packet;
  }

  /** Opens a red packet whose payment has arrived: fixes its shares, and posts the card in its chat. */
  function openFundedRedpacket(packet: Redpacket) {
    const split = packet.type === 'lucky' ? splitByLuck : splitEvenly;
    store.transaction(() => {
      if (!changeStatus(packet.id, 'paying', 'funded')) return;
      // Its time to be claimed begins now, however long the payment took.
      const [now, { id }] = [Date.now(), packet];
      const life = 'UPDATE redpackets SET createdAt = ?, expiresAt = ? WHERE id = ?';
      store.run(life, now, now + OPEN_MS, id);
      for (const [place, share] of split(BigInt(packet.total), packet.count).entries()) {
        store.run(
          'INSERT INTO redpacket_shares (packet, place, amount) VALUES (?, ?, ?)',
          packet.id,
          place,
          String(share),
        );
      }
      announcer.card(packet);
    });
  }

  function failFunding(packet: Redpacket, reason: Parameters<typeof announcer.failed>[1]) {
    if (changeStatus(packet.id, 'paying', 'failed')) announcer.failed(packet, reason);
  }

  function checkFunding(id: string): Redpacket {
    const packet = requireRedpacket(id);
    if (packet.status !== 'paying' || !packet.fundHash) return packet;
    const transfers = chains.index.transfersIn(packet.fundHash);
    const verdict = verifyPayment(packet, payouts.addressFor(packet.token), transfers);
    if (verdict === 'paid') {
      try {
        openFundedRedpacket(packet);
      } catch (error) {
        console.warn('[redpacket] no card', String(error));
        failFunding(packet, 'validation_failed');
      }
    } else if (verdict) failFunding(packet, verdict);
    else if (packet.expiresAt <= Date.now()) failFunding(packet, 'confirm_timeout');
    return requireRedpacket(id);
  }

  /** Whether `hash` pays in place of `former`, as when a wallet sends a payment again to speed it up. */
  const isPaidAnew = ({ id }: Redpacket, former: string, hash: string) => {
    const packet = requireRedpacket(id);
    const transfers = chains.index.transfersIn(hash);
    return (
      packet.status === 'paying' &&
      !chains.index.has(packet.chain, former) &&
      verifyPayment(packet, payouts.addressFor(packet.token), transfers) === 'paid'
    );
  };

  /** Takes the payment for a red packet, signed or by its hash. It can be reported again and counts once. */
  async function fund(account: Account, id: string, signedTx?: Hex, txHash?: Hex) {
    const packet = requireRedpacket(id);
    if (packet.creator !== account.id) refuse(404, 'There is no such red packet');
    const pot = payouts.addressFor(packet.token);
    const hash = signedTx ? await requirePayment(packet, pot, signedTx) : txHash?.toLowerCase();
    if (!hash) return refuse(400, 'A red packet needs its payment');
    const chain = (await chains.open()).get(packet.chain);
    // Hashes of payments are public: only one from the red packet's own payer counts.
    const made = await chain?.request<ChainTransaction | null>('eth_getTransactionByHash', [hash]);
    if (made && made.from.toLowerCase() !== packet.payer) {
      refuse(422, 'This transaction does not pay for the red packet');
    }
    // Reported the moment it is in a block, it may not be in the index yet.
    if (packet.fundHash && packet.fundHash !== hash) await chain?.settled();

    store.transaction(() => {
      const { fundHash } = requireRedpacket(id);
      if (fundHash === hash) return;
      if (fundHash && !isPaidAnew(packet, fundHash, hash)) {
        refuse(409, 'This red packet has been paid for with another transaction');
      }
      const other = store.get<Redpacket>(
        'SELECT * FROM redpackets WHERE chain = ? AND fundHash = ?',
        packet.chain,
        hash,
      );
      if (other?.payer === packet.payer) {
        refuse(409, 'This transaction has paid for another red packet');
      }
      if (other) {
        // Somebody else has reported this payment before the network knew its signer, to whom it belongs.
        if (!signedTx && !made) refuse(503, 'The network doesn’t know this transaction yet');
        store.run('UPDATE redpackets SET fundHash = NULL WHERE id = ?', other.id);
        changeStatus(other.id, 'paying', 'created');
      }
      if (payouts.has(`return ${hash}`)) refuse(410, 'This payment has been returned');
      const paying = store.all(
        "SELECT 1 FROM redpackets WHERE status = 'paying' AND creator = ?",
        account.id,
      );
      if (paying.length >= MOST_PAYING) {
        refuse(429, [
          'Many of your payments are still on their way. Wait a moment.',
          '你有多笔付款仍在处理中，请稍后再试',
        ]);
      }
      store.run(
        "UPDATE redpackets SET fundHash = ?, fundNonce = ?, status = 'paying' WHERE id = ?",
        ...[hash, made ? Number(made.nonce) : null, id],
      );
    });
    if (signedTx && chain && !chain.knows(hash)) {
      await chain.send(signedTx).catch((error: unknown) => {
        if (!(error instanceof ChainError) || chain.knows(hash)) throw error;
        // Refused for good: the red packet can still be paid for in another way.
        store.run(
          "UPDATE redpackets SET fundHash = NULL, status = 'created' WHERE id = ? AND status = 'paying'",
          id,
        );
        refuse(422, `The network has refused the payment: ${error.message}`);
      });
    }
    await chain?.settled();
    const known = checkFunding(id);
    if (known.status === 'failed') refuse(422, 'The payment for this red packet has failed');
    return known;
  }

  const isIn = (
    account: Account,
    { chatType, chatId, creator }: Pick<Redpacket, 'chatType' | 'chatId' | 'creator'>,
  ) =>
    chatType === 'group'
      ? im.groups.has(chatId, account.imUserId)
      : account.id === creator || account.imUserId === chatId;

  function requireClaimable(packet: Redpacket, account: Account) {
    if (packet.status === 'created' || packet.status === 'paying' || packet.status === 'failed') {
      refuse(404, 'There is no such red packet');
    }
    const isForOther = packet.type === 'exclusive' && packet.target !== account.id;
    const isOwn = packet.chatType === 'c2c' && packet.creator === account.id;
    if (isForOther || isOwn || !isIn(account, packet)) refuse(422, 'It is for somebody else');
    if (sharesOf(packet.id).some(({ claimer }) => claimer === account.id)) {
      refuse(409, 'You already claimed this red packet');
    }
    if (packet.status !== 'funded') refuse(410, 'This red packet is empty or has expired');
  }

  /** Claims a share, which counts at once; the chain has its payout a moment later. */
  async function claim(account: Account, id: string, from?: string) {
    const wallets = gate.wallets.of(account);
    const isNamed = (one: { walletAddress: string }) =>
      one.walletAddress.toLowerCase() === from?.trim().toLowerCase();
    const wallet =
      wallets.find(isNamed) ?? wallets.find(({ isPrimary }) => isPrimary) ?? wallets[0];
    expireRedpacket(id);
    const share = store.transaction(() => {
      const packet = requireRedpacket(id);
      requireClaimable(packet, account);
      const free = sharesOf(id).find(({ claimer }) => claimer === null);
      if (!free) return refuse(410, 'This red packet is empty');
      if (!wallet) return refuse(400, NO_WALLET);
      store.run(
        'UPDATE redpacket_shares SET claimer = ?, claimedAt = ? WHERE packet = ? AND place = ?',
        account.id,
        Date.now(),
        id,
        free.place,
      );
      const { chain, token } = packet;
      const { amount } = free;
      const recipient = wallet.walletAddress;
      payouts.add({ reference: claimIdOf(free), chain, token, recipient, amount });
      announcer.claimed(packet, account.id);
      if (sharesOf(id).every(({ claimer }) => claimer !== null)) {
        changeStatus(id, 'funded', 'completed');
        settleAccounts(requireRedpacket(id));
      }
      return free;
    });
    await payouts.settle(claimIdOf(share));
    return { packet: requireRedpacket(id), share };
  }

  function settleAccounts(packet: Redpacket) {
    const taken = sharesOf(packet.id).filter(({ claimer }) => claimer !== null);
    const amount = taken.reduce((sum, share) => sum + BigInt(share.amount), 0n);
    announcer.settled(packet, { count: taken.length, amount });
  }

  /** Refunds the unclaimed shares of an expired red packet, with their fees, less that of the refund itself. */
  function expireRedpacket(id: string) {
    const packet = requireRedpacket(id);
    if (packet.status !== 'funded' || packet.expiresAt > Date.now()) return;
    store.transaction(() => {
      if (!changeStatus(id, 'funded', 'expired')) return;
      const free = sharesOf(id).filter(({ claimer }) => claimer === null);
      const rest = free.reduce((sum, share) => sum + BigInt(share.amount), 0n);
      const { chain, token, payer: recipient } = packet;
      const fees = token === NATIVE ? BigInt(free.length - 1) * COIN_PAYMENT_FEE : 0n;
      store.run('UPDATE redpackets SET refund = ? WHERE id = ?', String(rest), id);
      const amount = String(rest + fees);
      payouts.add({ reference: `refund ${id}`, chain, token, recipient, amount });
    });
  }

  /**
   * Counts a payment for the red packet whose reported one it has replaced, as when a wallet speeds it up. Only the app
   * could report it again, and may be closed. False where it is no such payment.
   */
  async function takeReplacement({ chain, hash, sender, nonce }: Transfer): Promise<boolean> {
    const replaced = store.get<Redpacket>(
      `SELECT * FROM redpackets WHERE status = 'paying' AND payer = ? AND chain = ? AND fundNonce = ?`,
      ...[sender, chain, nonce],
    );
    const creator = replaced && accounts.byId(replaced.creator);
    if (!creator) return false;
    try {
      await fund(creator, replaced.id, undefined, hash as Hex);
      return true;
    } catch (error) {
      if (error instanceof Refusal) return false;
      throw error;
    }
  }

  const strays = createStrayPayments(context, payouts, takeReplacement);

  return {
    create,
    fund,
    claim,
    find: (id: string) => {
      expireRedpacket(id);
      return checkFunding(id);
    },
    isIn,
    sharesOf,
    addressFor: payouts.addressFor,
    payoutOf: payouts.stateOf,
    /** The newest red packets that somebody has sent. */
    sentBy: (account: Account, most: number) =>
      store.all<Redpacket>(`SELECT * ${SENT} ORDER BY createdAt DESC LIMIT ?`, account.id, most),
    receivedBy: (account: Account, most: number) =>
      store.all<Share>(`SELECT * ${RECEIVED} ORDER BY claimedAt DESC LIMIT ?`, account.id, most),
    countOf: (account: Account, role: 'sent' | 'received') =>
      store.get<{ count: number }>(
        `SELECT count(*) AS count ${role === 'sent' ? SENT : RECEIVED}`,
        account.id,
      )?.count ?? 0,

    /** Does all that is due: checks payments, refunds expired red packets, returns stray payments, and pays out. */
    async advance() {
      const now = Date.now();
      const due = (status: string, before: number) =>
        store.all<Redpacket>(
          'SELECT * FROM redpackets WHERE status = ? AND expiresAt <= ?',
          status,
          before,
        );
      const decided = store.all<Redpacket>(
        `SELECT id FROM redpackets WHERE status = 'paying' AND
           (expiresAt <= ? OR EXISTS (SELECT 1 FROM chain_transfers WHERE hash = fundHash))`,
        now,
      );
      for (const { id } of decided) checkFunding(id);
      for (const { id } of due('funded', now)) expireRedpacket(id);
      await strays.returnSome();
      for (const reference of payouts.open()) await payouts.settle(reference);
      for (const { id } of due('expired', Number.MAX_SAFE_INTEGER)) {
        if (!payouts.stateOf(`refund ${id}`).isPaid) continue;
        // The giver gets the settlement card once the refund is paid.
        store.transaction(
          () => changeStatus(id, 'expired', 'refunded') && settleAccounts(requireRedpacket(id)),
        );
      }
    },
  };
}
