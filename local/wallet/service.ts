/*
 * Serves the wallet over HTTP: it builds the helpers for token facts, holdings, history and
 * counterparts once, at registration, and hangs the routes on them. An account route checks the
 * account, parses its input with a schema, opens the networks and picks those it needs before it
 * asks a helper, and ok wraps the answer. Problems found here on the way are thrown as a Refusal
 * rather than returned. Holdings, history and token facts share one store, so a choice saved by
 * one token route shows in the next balance list. The two picture routes ask for no account.
 */
import { readFileSync } from 'node:fs';
import type { FastifyRequest } from 'fastify';
import { getAddress, isAddress } from 'viem';
import { z } from 'zod';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import { NATIVE, type ChainTransaction } from '@/local/chain/chainIndex';
import { contracts } from '@/local/chain/contracts';
import type { Chains } from '@/local/chain/localChains';
import { endpointsOf } from '@/local/chain/rpcEndpoints';
import type { Service } from '@/local/service';
import { createCounterparts } from './counterparts';
import { registerExplorer } from './explorer';
import { createHistory, historyMigrations } from './history';
import { createHoldings, holdingsMigrations, networkOf } from './holdings';
import { describePostcard, paintPostcard } from './postcards';
import { notifyReceivers } from './receipts';
import { createTokenFacts, factsMigrations, NO_TOKEN } from './tokenFacts';

const ART = new URL('./art/', import.meta.url);
/**
 * The only SVG names that can be served. The picture route looks the requested name up here and
 * builds the file path from the entry found, so the request's own text never reaches the file
 * system.
 */
const ART_NAMES = ['harbor', 'meadow', 'dollar', 'vorna'];

/**
 * Not strict, so checksum casing is ignored. ownerFor later turns a wallet named in a query into
 * its checksummed form, while a payment report keeps the casing that was sent.
 */
const address = z.string().refine((text) => isAddress(text, { strict: false }), 'No address');
/**
 * Lower case comes before the check: isAddress tests the checksum only of mixed-case text, so a
 * wrongly cased address still passes. Stored choices and the logo table are also keyed by the
 * lower-case form, so skipping this step would make lookups miss.
 */
const token = z
  .string()
  .transform((text) => text.trim().toLowerCase())
  .refine((text) => text === NATIVE || isAddress(text), 'No token');
const tokensQuery = z.object({
  chains: z.string().default(''),
  walletAddress: address.optional(),
  minValueUsd: z.coerce.number().default(0),
});
const pageQuery = z.object({
  cursor: z.string().optional(),
  limit: z.coerce.number().int().min(1).max(100).default(20),
});
const historyQuery = pageQuery.extend({
  from: address.optional(),
  chainId: z.coerce.number().optional(),
  tokenAddress: token.optional(),
});
const nftsQuery = pageQuery.extend({
  chainId: z.coerce.number(),
  walletAddress: address.optional(),
});
const txHash = z.string().regex(/^0x[0-9a-f]{64}$/i);
const reportForm = z.object({
  chainId: z.coerce.number(),
  txHash,
  /** The former hash of a payment that its wallet has sent again. */
  replacedTxHash: txHash.optional(),
  fromAddress: address,
  toAddress: address,
  amount: z
    .string()
    .max(80)
    .regex(/^\d*(\.\d*)?$/),
  symbol: z.string().max(40),
  tokenAddress: token.default(NATIVE),
});
const importForm = z.object({ chainId: z.coerce.number(), tokenAddress: token });

const UNAVAILABLE = [
  'The wallet can’t be used on this machine: its networks don’t run here.',
  '此设备无法运行钱包网络，钱包暂不可用',
] as const;

/** The wallet part of the core API: balances, payments and NFTs on the two chains of this machine. */
export const wallet: Service = {
  migrations: [...factsMigrations, ...holdingsMigrations, ...historyMigrations],
  // The order follows the dependencies: holdings needs readFacts, history and the explorer need
  // holdings, and the receipts need both holdings and counterpart. notifyReceivers hooks into
  // chain news right here, before any route is called.
  register({ api, web }, context) {
    const { chains: localChains, store, gate, settings } = context;
    const artUrl = (name: string) => `${settings.apiOrigin}/wallet-art/${name}`;
    const readFacts = createTokenFacts(store);
    const holdings = createHoldings(store, localChains.index, readFacts, artUrl);
    const explorer = `${settings.webOrigin}/explorer`;
    const history = createHistory(store, localChains.index, holdings, explorer);
    const counterpart = createCounterparts(context);
    notifyReceivers(context, holdings, explorer, counterpart);
    registerExplorer(web, localChains, localChains.index, holdings);

    // Keeps the console to one warning per registration. The requests after the first failure are
    // still refused with 424, and each one tries to open the networks again.
    let isToldOf = false;
    async function openChains(): Promise<Chains> {
      try {
        return await localChains.open();
      } catch (error) {
        if (!isToldOf) console.warn('The wallet has no networks:', String(error));
        isToldOf = true;
        throw new Refusal(424, UNAVAILABLE);
      }
    }
    // Turns an id from a request into an open chain or refuses with 400. Routes that pass
    // Number(undefined) for a missing chainId rely on this: NaN matches no chain, so it is refused
    // like an unknown id.
    const chainOf = (chains: Chains, id: number) => {
      const chain = chains.get(id);
      if (!chain) throw new Refusal(400, [`There is no network ${id} here`, `不支持网络 ${id}`]);
      return chain;
    };
    /** The wallet that the request names, else the account's primary one. */
    const ownerFor = (request: FastifyRequest, given?: string) => {
      const account = gate.requireAccount(request);
      const bound = gate.wallets.of(account);
      // Falls back from the named wallet to the primary one, then to the first bound one. An
      // account without wallets gets undefined, which callers must handle, mostly by answering
      // with an empty list or an empty address.
      const owner = given ?? (bound.find((one) => one.isPrimary) ?? bound[0])?.walletAddress;
      return { account, owner: owner && getAddress(owner) };
    };

    api.get('/api/wallet/chains', async (request) => {
      gate.requireAccount(request);
      const chains = await openChains();
      return ok(
        [...chains.keys()].map((id) => {
          const { chainName, nativeSymbol, logo } = networkOf(id);
          // The first endpoint becomes rpcUrl and the rest go to rpcUrls, so the first one is not
          // repeated in the list.
          const [rpcUrl, ...others] = endpointsOf(settings.apiOrigin, id);
          return {
            chainId: String(id),
            chainName,
            nativeSymbol,
            logoUrl: artUrl(`${logo}.svg`),
            explorerUrl: explorer,
            isEnabled: true,
            isTestnet: false,
            rpcUrl,
            rpcUrls: others,
          };
        }),
      );
    });

    // Shared by the balance and manage lists, so both split shown from hidden tokens in the same
    // way. An account without a wallet gets two empty lists instead of a refusal.
    const tokensFor = async (request: FastifyRequest) => {
      const { chains: chosen, walletAddress, minValueUsd } = tokensQuery.parse(request.query);
      const { account, owner } = ownerFor(request, walletAddress);
      const chains = await openChains();
      // Splitting an empty string gives one empty entry, which the filter drops, so no chains
      // given means all of them. With "31337,5" only 31337 is used: an unknown id is passed over
      // here, not refused.
      const ids = chosen.split(',').filter(Boolean);
      const wanted = [...chains.values()].filter(
        ({ id }) => !ids.length || ids.includes(String(id)),
      );
      const tokens = owner ? await holdings.tokensOf(account, owner, wanted) : [];
      // A token without a price counts as 0, so the default minimum of 0 keeps it and a minimum of
      // 0.01 drops it. The minimum applies to shown tokens only; hidden ones are taken from the
      // full list, so that they can still be found and shown again.
      const worthwhile = tokens.filter(({ valueUsd }) => Number(valueUsd ?? 0) >= minValueUsd);
      return {
        walletAddress: owner ?? '',
        shown: worthwhile.filter((one) => one.isVisible),
        hidden: tokens.filter((one) => !one.isVisible),
      };
    };
    api.get('/api/wallet/tokens/balances', async (request) => {
      const { walletAddress, shown } = await tokensFor(request);
      return ok({ walletAddress, tokens: shown });
    });
    api.get('/api/wallet/tokens/manage-list', async (request) => {
      const { walletAddress, shown, hidden } = await tokensFor(request);
      return ok({ walletAddress, addedTokens: shown, hiddenTokens: hidden });
    });

    api.put<{ Params: { chainId: string; token: string } }>(
      '/api/wallet/tokens/:chainId/:token/visibility',
      async (request) => {
        const account = gate.requireAccount(request);
        const { isVisible } = z.object({ isVisible: z.boolean() }).parse(request.body);
        const chain = chainOf(await openChains(), Number(request.params.chainId));
        // The path segment goes through the token schema so that it is saved under the same
        // lower-case key that other routes look up. An existing row keeps its imported flag; only
        // visibility and time change.
        holdings.choose(account, chain, token.parse(request.params.token), isVisible);
        return ok({ isVisible });
      },
    );
    api.post('/api/wallet/tokens/import', async (request) => {
      const account = gate.requireAccount(request);
      const { chainId, tokenAddress } = importForm.parse(request.body);
      const chain = chainOf(await openChains(), chainId);
      // Must finish before describe: it refuses a token whose contract gives no facts, and nothing
      // is saved in that case.
      await holdings.addToken(account, chain, tokenAddress);
      return ok(await holdings.describe(chain, tokenAddress));
    });
    api.get<{ Params: { token: string }; Querystring: { chainId?: string } }>(
      '/api/wallet/tokens/:token',
      async (request) => {
        const { owner } = ownerFor(request);
        const chain = chainOf(await openChains(), Number(request.query.chainId));
        const wanted = token.parse(request.params.token);
        const facts = await holdings.describe(chain, wanted);
        if (!facts) throw new Refusal(404, NO_TOKEN);
        // The chain's own coin has no contract, so contractAddress is null and the explorer link
        // goes to the owner's address page instead of a token page.
        const contractAddress = wanted === NATIVE ? null : getAddress(wanted);
        return ok({
          ...facts,
          chainId: String(chain.id),
          tokenAddress: contractAddress ?? NATIVE,
          contractAddress,
          walletAddress: owner ?? '',
          chainName: networkOf(chain.id).chainName,
          explorerUrl: contractAddress
            ? `${explorer}/token/${contractAddress}`
            : `${explorer}/address/${owner ?? ''}`,
        });
      },
    );

    api.get('/api/wallet/transactions', async (request) => {
      const { from, chainId, tokenAddress, ...page } = historyQuery.parse(request.query);
      const { account, owner } = ownerFor(request, from);
      const chains = await openChains();
      // Comes after openChains, so an account without a wallet gets this empty page only while the
      // networks run, and 424 otherwise.
      if (!owner) return ok({ items: [], cursor: null, hasMore: false });
      const question = { owner, chain: chainId, token: tokenAddress, ...page };
      const { items, ...rest } = await history.page(chains, account, question);
      // Both sides are lowered because owner is in checksummed form and would not equal a
      // lower-case address from the history.
      const isOwner = (address: string) => address.toLowerCase() === owner.toLowerCase();
      const named = items.map((item) => {
        const { txHash, fromAddress, toAddress, tokenAddress: token } = item;
        // The direction depends on the sender alone. A payment from a wallet to itself therefore
        // counts as outgoing, and the other party shown is the owner's own address.
        const isIn = !isOwner(fromAddress);
        const address = isIn ? fromAddress : toAddress;
        return { ...item, ...counterpart(account, { txHash, address, isIn, token }) };
      });
      return ok({ items: named, ...rest });
    });
    // Limits reports of payments: each is stored, whether or not its network ever gets the payment.
    const mayReport = createRateLimit(600, 3_600_000);
    api.post('/api/wallet/transactions/ingest', async (request) => {
      const account = gate.requireAccount(request);
      const report = reportForm.parse(request.body);
      // Ownership is checked before mayReport, so a report refused with 403 uses up none of the
      // hourly 600.
      const isOwn = gate.wallets.ownerOf(report.fromAddress) === account.id;
      if (!isOwn) throw new Refusal(403, 'This wallet belongs to somebody else');
      if (!mayReport(account.imUserId)) {
        throw new Refusal(429, [
          'Too many payments. Try again later.',
          '操作过于频繁，请稍后再试。',
        ]);
      }
      const chain = chainOf(await openChains(), report.chainId);
      const { txHash: hash, fromAddress: sender, toAddress: recipient } = report;
      const { amount, symbol, tokenAddress } = report;
      // The network may not know the hash yet and answer null. The nonce is then stored as null,
      // and so it is when the transaction was sent by another address than the one reported.
      const made = await chain.request<ChainTransaction | null>('eth_getTransactionByHash', [hash]);
      const isTheirs = made?.from.toLowerCase() === sender.toLowerCase();
      history.note({
        chain: chain.id,
        hash,
        sender,
        recipient,
        token: tokenAddress,
        amount,
        symbol,
        nonce: made && isTheirs ? Number(made.nonce) : null,
      });
      const { replacedTxHash: former } = report;
      // Waits for the chain before the old entry is touched, and only when a former hash was
      // given, so ordinary reports are not held up.
      if (former) await chain.settled();
      const facts = former && (await holdings.describe(chain, tokenAddress));
      // Needs the token's decimals. If the token can't be described, nothing is dropped, but the
      // new payment has been noted above and the answer is still ok.
      if (facts) history.dropReplaced({ chain: chain.id, hash, sender, former }, facts.decimals);
      return ok({ txHash: hash });
    });
    api.post<{ Params: { hash: string }; Querystring: { chainId?: string } }>(
      '/api/wallet/transactions/:hash/confirm',
      async (request) => {
        gate.requireAccount(request);
        const chain = chainOf(await openChains(), Number(request.query.chainId));
        await chain.settled();
        // Lowers the hash before the lookup. One hash can bring several transfers, so the first on
        // the asked chain decides; with none there, the answer is "pending", even for a hash that
        // was never sent.
        const moved = localChains.index.transfersIn(request.params.hash.toLowerCase());
        return ok({ status: moved.find((one) => one.chain === chain.id)?.status ?? 'pending' });
      },
    );

    const nftOf = (chainId: number, contract: string, tokenId: string) => ({
      chainId: String(chainId),
      contractAddress: getAddress(contract),
      tokenId,
      tokenStandard: 'ERC721',
      ownerAddress: localChains.index.ownerOfNft(chainId, contract, tokenId) ?? null,
      collection: {
        name: 'Postcards',
        description: 'Views from the places where people here live.',
      },
      ...describePostcard(tokenId, artUrl),
    });
    api.get('/api/wallet/nfts', async (request) => {
      const { chainId, walletAddress, cursor, limit } = nftsQuery.parse(request.query);
      const { owner } = ownerFor(request, walletAddress);
      // Called only for its refusal: an unknown chain gives 400 rather than an empty list.
      chainOf(await openChains(), chainId);
      // The cursor is a plain offset in text. A missing or unreadable one, such as "abc", becomes
      // NaN or 0 and starts at the beginning.
      const skip = Number(cursor ?? 0) || 0;
      // Only our own collection: any contract can claim that it has sent somebody an NFT.
      const held = owner
        ? localChains.index.nftsOf(owner, chainId, contracts.postcards, limit + 1, skip)
        : [];
      // One more than the limit was asked for, to learn whether another page exists without
      // counting. With limit 20 and skip 0, 21 results mean that 20 are returned with cursor "20";
      // 20 or fewer end the list with null.
      const hasMore = held.length > limit;
      const items = held.slice(0, limit).map((one) => nftOf(chainId, one.token, one.tokenId));
      return ok({ items, cursor: hasMore ? String(skip + limit) : null, hasMore });
    });
    api.get<{ Params: { contract: string; tokenId: string }; Querystring: { chainId?: string } }>(
      '/api/wallet/nfts/:contract/:tokenId',
      async (request) => {
        gate.requireAccount(request);
        const { contract, tokenId } = request.params;
        const chain = chainOf(await openChains(), Number(request.query.chainId));
        // nftOf names every item as part of the Postcards collection, so other contracts have to
        // be turned away before it is called.
        const isPostcard = contract.toLowerCase() === contracts.postcards.toLowerCase();
        const isMinted = localChains.index.ownerOfNft(chain.id, contract, tokenId);
        if (!isPostcard || !isMinted) throw new Refusal(404, 'There is no such NFT');
        return ok(nftOf(chain.id, contract, tokenId));
      },
    );

    api.get<{ Params: { name: string } }>('/wallet-art/:name.svg', (request, reply) => {
      const name = ART_NAMES.find((one) => one === request.params.name);
      if (!name) throw new Refusal(404, 'There is no such picture');
      return reply.type('image/svg+xml').send(readFileSync(new URL(`${name}.svg`, ART)));
    });
    api.get<{ Params: { id: string }; Querystring: { size?: string } }>(
      '/wallet-art/postcards/:id.png',
      ({ params, query }, reply) => {
        // Any size but 160 gives 480, so paintPostcard, which keeps each picture by id and width,
        // holds at most two for each of the 24 postcards.
        const picture = paintPostcard(params.id, query.size === '160' ? 160 : 480);
        if (!picture) throw new Refusal(404, 'There is no such picture');
        return reply.type('image/png').send(picture);
      },
    );
  },
};
