import { isAddress, type Hex } from 'viem';
import { z } from 'zod';
import type { Account } from '@/local/accounts/accounts';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import { NATIVE } from '@/local/chain/chainIndex';
import type { Service } from '@/local/service';
import { networkOf } from '@/local/wallet/holdings';
import { createTokenFacts, NO_TOKEN } from '@/local/wallet/tokenFacts';
import { isoTime } from '@/local/api/isoTime';
import { COIN_DECIMALS, inUnits } from '@/local/wallet/units';
import { ACCEPTED, dueOf } from './payments';
import { payoutMigrations } from './payouts';
import { claimIdOf, redpacketMigrations, type Redpacket, type Share } from './records';
import { createRedpackets } from './redpackets';

const text = (longest: number) => z.string().trim().max(longest);
const address = text(64)
  .toLowerCase()
  .refine((given) => isAddress(given), 'No address');
const createForm = z.object({
  from: address,
  chainId: z.coerce.number(),
  tokenAddress: z.union([z.literal(NATIVE), address]),
  amount: text(80).regex(/^\d+(\.\d+)?$/, 'No amount'),
  count: z.number().int().min(1).max(100),
  type: z.enum(['lucky', 'average', 'exclusive']),
  chatId: text(128).min(1),
  chatType: z.enum(['group', 'c2c']),
  coverText: text(256).min(1),
  targetUserId: text(64).optional(),
});
const hex = z.custom<Hex>((given) => typeof given === 'string' && /^0x[0-9a-f]+$/i.test(given));
const txHash = hex.refine((given) => given.length === 66, 'No transaction');
const fundForm = z.object({ signedTx: hex.optional(), txHash: txHash.optional() });
const claimForm = z.object({ from: z.string().optional() }).default({});
const historyQuery = z.object({
  role: z.enum(['all', 'sent', 'received']).default('all'),
  page: z.coerce.number().int().min(1).default(1),
  pageSize: z.coerce.number().int().min(1).max(100).default(20),
});

const statesQuery = z.object({
  ids: z.string().transform((ids) => [...new Set(ids.split(','))].slice(0, 100)),
});

const ADVANCE_MS = 1000;

interface OfPacket {
  Params: { id: string };
}

/** Red packets: money for the people of a chat, held on the chains of this machine until it is claimed. */
export const redpacket: Service = {
  migrations: [...payoutMigrations, ...redpacketMigrations],
  register({ api }, context) {
    const { store, chains, gate, accounts } = context;
    const redpackets = createRedpackets(context);
    const readFacts = createTokenFacts(store);
    const mayCreate = createRateLimit(120, 3_600_000);

    async function tokenOf(chainId: number, token: string) {
      const chain = (await chains.open()).get(chainId);
      if (!chain) throw new Refusal(400, 'Gas service fee is not configured');
      if (!ACCEPTED.includes(token)) {
        throw new Refusal(400, [
          'This token can’t be put into red packets',
          '该代币暂不支持发红包',
        ]);
      }
      if (token === NATIVE) {
        return { symbol: networkOf(chainId).nativeSymbol, decimals: COIN_DECIMALS };
      }
      const facts = await readFacts(chain, token);
      if (!facts) throw new Refusal(400, NO_TOKEN);
      return { symbol: facts.symbol, decimals: facts.decimals };
    }

    api.post('/api/redpacket/create', async (request) => {
      const account = gate.requireAccount(request);
      const form = createForm.parse(request.body);
      const { from: payer, chainId: chain, tokenAddress: token, targetUserId } = form;
      if (gate.wallets.ownerOf(payer) !== account.id) {
        throw new Refusal(403, ['This wallet belongs to somebody else', '该钱包属于其他账号']);
      }
      if (!mayCreate(account.imUserId)) throw new Refusal(429, 'Too many red packets');
      const { type, chatType, chatId, coverText, amount } = form;
      const target = type === 'exclusive' ? accounts.byAnyId(targetUserId ?? '') : undefined;
      const isMember =
        !!target &&
        chatType === 'group' &&
        target.id !== account.id &&
        redpackets.isIn(target, { chatType, chatId, creator: account.id });
      if (type === 'exclusive' && !isMember) {
        throw new Refusal(400, ['Choose a member of the group', '请选择群成员']);
      }
      const packet = redpackets.create(account, {
        ...(await tokenOf(chain, token)),
        payer,
        chain,
        token,
        type: chatType === 'c2c' ? 'average' : type,
        count: chatType === 'c2c' || target ? 1 : form.count,
        chatType,
        chatId,
        coverText,
        amount,
        target: target?.id ?? null,
        // The account's name, whatever the giver's app calls them: the whole group reads it.
        targetNickname: target?.name ?? null,
      });
      const units = (value: string | bigint) => inUnits(value, packet.decimals);
      return ok({
        redpacketId: packet.id,
        platformAddress: redpackets.addressFor(token),
        totalAmountWei: packet.total,
        totalAmount: units(packet.total),
        gasDepositWei: packet.deposit,
        gasDeposit: units(packet.deposit),
        fundAmountWei: String(dueOf(packet)),
        fundAmount: units(dueOf(packet)),
        decimals: String(packet.decimals),
        chainId: String(chain),
        symbol: packet.symbol,
        expiresAt: isoTime(packet.expiresAt),
      });
    });

    api.post<OfPacket>('/api/redpacket/:id/fund', async (request) => {
      const account = gate.requireAccount(request);
      const { signedTx, txHash } = fundForm.parse(request.body);
      const { id, fundHash, status } = await redpackets.fund(
        account,
        request.params.id,
        signedTx,
        txHash,
      );
      const isWaiting = status === 'paying' || status === 'created';
      const isOpen = status === 'funded';
      return ok({
        redpacketId: id,
        txHash: fundHash,
        status: isWaiting ? 'pending' : isOpen ? 'funded' : 'completed',
      });
    });

    const claimOf = (packet: Redpacket, share: Share) => {
      const { isPaid, hash } = redpackets.payoutOf(claimIdOf(share));
      return {
        redpacketId: packet.id,
        claimId: claimIdOf(share),
        amountWei: share.amount,
        amount: inUnits(share.amount, packet.decimals),
        symbol: packet.symbol,
        status: isPaid ? 'success' : 'pending',
        txHash: hash,
      };
    };
    api.post<OfPacket>('/api/redpacket/:id/claim', async (request) => {
      const account = gate.requireAccount(request);
      const { from } = claimForm.parse(request.body ?? {});
      const { packet, share } = await redpackets.claim(account, request.params.id, from);
      return ok(claimOf(packet, share));
    });

    const summaryOf = (packet: Redpacket) => ({
      redpacketId: packet.id,
      status: packet.status === 'paying' ? 'created' : packet.status,
      type: packet.type,
      symbol: packet.symbol,
      totalAmount: inUnits(packet.total, packet.decimals),
      chatType: packet.chatType,
      chatId: packet.chatId,
      targetUserNickname: packet.targetNickname,
      createdAt: isoTime(packet.createdAt),
    });
    /** A red packet as this person may see it; refused to those who have nothing to do with it. */
    function describeRedpacket(account: Account, id: string, whose: 'own' | 'all') {
      const packet = redpackets.find(id);
      const shares = redpackets.sharesOf(packet.id).filter(({ claimer }) => claimer !== null);
      const own = shares.filter(({ claimer }) => claimer === account.id);
      const isKnown =
        own.length || account.id === packet.creator || redpackets.isIn(account, packet);
      if (!isKnown) throw new Refusal(404, 'There is no such red packet');
      const units = (value: string | bigint) => inUnits(value, packet.decimals);
      const given = shares.reduce((sum, { amount }) => sum + BigInt(amount), 0n);
      const creator = accounts.byId(packet.creator);
      return {
        ...summaryOf(packet),
        chainId: String(packet.chain),
        gasDeposit: units(packet.deposit),
        fundAmount: units(dueOf(packet)),
        count: packet.count,
        claimedCount: shares.length,
        claimedAmount: units(given),
        claimedAmountWei: String(given),
        coverText: packet.coverText,
        creatorId: creator?.imUserId,
        creatorNickname: creator?.name,
        targetUserId: packet.target === null ? null : String(packet.target),
        expiresAt: isoTime(packet.expiresAt),
        // Empty until the refund is paid on the chain.
        refundAmount: packet.status === 'refunded' ? units(packet.refund ?? 0n) : null,
        claims: (whose === 'own' ? own : shares).map((share) => {
          const claimer = accounts.byId(share.claimer ?? 0);
          return {
            ...claimOf(packet, share),
            userId: claimer?.imUserId,
            nickname: claimer?.name,
            claimedAt: isoTime(share.claimedAt ?? 0),
          };
        }),
      };
    }
    api.get<OfPacket>('/api/redpacket/:id', (request) =>
      ok(describeRedpacket(gate.requireAccount(request), request.params.id, 'all')),
    );
    /** The states of several red packets, for the cards in a chat. */
    api.get('/api/redpacket/states', (request) => {
      const account = gate.requireAccount(request);
      const items = statesQuery.parse(request.query).ids.flatMap((id) => {
        try {
          return [describeRedpacket(account, id, 'own')];
        } catch (error) {
          if (error instanceof Refusal) return [];
          throw error;
        }
      });
      return ok({ items });
    });

    /** The newest red packets that somebody has sent and received, `most` of each. */
    function historyOf(account: Account, role: 'all' | 'sent' | 'received', most: number) {
      const sent = role === 'received' ? [] : redpackets.sentBy(account, most);
      const received = role === 'sent' ? [] : redpackets.receivedBy(account, most);
      return [
        ...sent.map((packet) => ({ ...summaryOf(packet), role: 'sent' })),
        ...received.map((share) => {
          const packet = redpackets.find(share.packet);
          const amount = inUnits(share.amount, packet.decimals);
          const createdAt = isoTime(share.claimedAt ?? 0);
          return { ...summaryOf(packet), role: 'received', amount, createdAt };
        }),
      ].sort((one, other) => other.createdAt.localeCompare(one.createdAt));
    }
    api.get('/api/redpacket/history', (request) => {
      const account = gate.requireAccount(request);
      const { role, page, pageSize } = historyQuery.parse(request.query);
      const end = page * pageSize;
      const items = historyOf(account, role, end).slice(end - pageSize, end);
      const roles: ('sent' | 'received')[] = role === 'all' ? ['sent', 'received'] : [role];
      const total = roles.reduce((sum, one) => sum + redpackets.countOf(account, one), 0);
      return ok({ items, total, page, pageSize });
    });

    let advancing: Promise<void> | undefined;
    const advance = () => {
      advancing ??= redpackets
        .advance()
        .catch((error: unknown) => console.error('[redpacket]', error))
        .finally(() => (advancing = undefined));
    };
    const timer = setInterval(advance, ADVANCE_MS);
    timer.unref();
    api.addHook('onClose', async () => {
      clearInterval(timer);
      await advancing;
    });
  },
};
