/*
 * Serves small HTML pages that list token transfers by transaction, address or token contract.
 * Each route lowercases and checks the identifier from the path, opens the chains, reads transfers
 * from the index and has them rendered row by row inside a shared page frame. The language is
 * chosen per request and travels on in every link, so that a reader keeps it from page to page.
 * Pages are put together from plain strings, so whatever goes into them has to be fit for HTML
 * beforehand.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isAddress } from 'viem';
import { Refusal } from '@/local/api/answers';
import type { ChainIndex, Transfer } from '@/local/chain/chainIndex';
import type { LocalChains } from '@/local/chain/localChains';
import { networkOf, type Holdings } from './holdings';
import { inUnits } from './units';

/**
 * Bounds the address and token pages; the transaction page passes no limit.
 */
const SHOWN = 50;
const STYLE = `<style>
  .id{overflow-wrap:anywhere;font:13px/1.5 ui-monospace,monospace}
  ul{margin:0;padding:0;list-style:none}
  li{padding:14px 0;border-top:1px solid light-dark(#e8eaee,#3d4149);font-size:14px}
  li div{display:flex;flex-wrap:wrap;justify-content:space-between;gap:0 16px}
  li b{min-width:0;overflow-wrap:anywhere;color:light-dark(#14181f,#e6e8ec);font-size:16px}
  li a{white-space:nowrap}
</style>`;

const english = {
  language: 'en',
  transaction: 'Transaction',
  address: 'Address',
  token: 'Token',
  nothing: 'Nothing has moved here yet.',
  success: 'Done',
  failed: 'Failed',
  details: 'Details',
};
/**
 * Taking the type from the English words makes the compiler demand the same keys of the Chinese
 * ones. Some keys are looked up by value: a transfer's status and the kind of a route.
 */
type Words = typeof english;
const chinese: Words = {
  language: 'zh',
  transaction: '交易',
  address: '地址',
  token: '代币',
  nothing: '这里还没有转账记录。',
  success: '成功',
  failed: '失败',
  details: '详情',
};
/** The app names its language; a browser that comes by itself asks in the language of its reader. */
const wordsFor = ({ headers, query }: FastifyRequest) => {
  // The header counts only when the parameter is absent. Just the beginning is compared: zh-CN
  // gives Chinese, while en,zh;q=0.8 gives English.
  const { _vornaLang = headers['accept-language'] } = query as { _vornaLang?: string };
  return _vornaLang?.startsWith('zh') ? chinese : english;
};

/**
 * Inserts its arguments unescaped. Callers pass fixed words as the title, an identifier that has
 * passed its check, and a body built by listOf.
 */
const page = (words: Words, title: string, id: string, body: string) =>
  `<!doctype html><html lang="${words.language}"><head><meta charset="utf-8"><title>${title}</title>` +
  `<meta name="viewport" content="width=device-width, initial-scale=1"><link rel="stylesheet" href="/pages/document.css">${STYLE}` +
  `</head><body><main><h1>${title}</h1><p class="id">${id}</p>${body}</main></body></html>`;

const short = (text: string) => `${text.slice(0, 6)}…${text.slice(-4)}`;
/**
 * The full identifier goes into the address of the link; the shortened one is merely its default
 * text.
 */
const link = ({ language }: Words, kind: 'tx' | 'address', id: string, text = short(id)) =>
  `<a href="/explorer/${kind}/${id}?_vornaLang=${language}">${text}</a>`;

/** The explorer for the chains of this machine: pages of transactions, addresses and tokens. */
export function registerExplorer(
  server: FastifyInstance,
  chains: LocalChains,
  index: ChainIndex,
  { describe }: Holdings,
) {
  async function rowOf(transfer: Transfer, words: Words) {
    const chain = (await chains.open()).get(transfer.chain);
    // Falsy for an NFT or a chain that is not open; the row then shows the bare amount behind a #,
    // such as #7, as there are no decimals to scale it by.
    const facts = chain && !transfer.isNft && (await describe(chain, transfer.token));
    // Symbols are chosen by whoever issues the token, and go into HTML here.
    const symbol = facts ? facts.symbol.replace(/[^\w.-]/g, '') : `#${transfer.amount}`;
    const amount = facts ? `${inUnits(transfer.amount, facts.decimals)} ${symbol}` : symbol;
    // Transfer times are in seconds, Date wants milliseconds. The first 16 characters of the ISO
    // text end at the minutes.
    const time = new Date(transfer.time * 1000).toISOString().slice(0, 16).replace('T', ' ');
    const { hash, sender, recipient, status } = transfer;
    return (
      `<li><div><b>${amount}</b><span>${words[status]}</span></div>` +
      `<div><span>${link(words, 'address', sender)} → ${link(words, 'address', recipient)}</span></div>` +
      `<div><span>${networkOf(transfer.chain).chainName} · ${time} UTC</span>${link(words, 'tx', hash, words.details)}</div></li>`
    );
  }
  const listOf = async (transfers: readonly Transfer[], words: Words) => {
    // Rows are described concurrently but keep the order of the transfers; one that fails fails
    // the whole page.
    const rows = await Promise.all(transfers.map((transfer) => rowOf(transfer, words)));
    return rows.length ? `<ul>${rows.join('')}</ul>` : `<p>${words.nothing}</p>`;
  };

  server.get<{ Params: { hash: string } }>('/explorer/tx/:hash', async (request, reply) => {
    const hash = request.params.hash.toLowerCase();
    if (!/^0x[0-9a-f]{64}$/.test(hash)) throw new Refusal(404, 'This is no transaction');
    // The result goes unused here: the call is awaited so that the chains are open before the
    // index is read.
    await chains.open();
    const words = wordsFor(request);
    // A well-formed hash that the index doesn't know still gets a page, saying that nothing has
    // moved.
    const body = await listOf(index.transfersIn(hash), words);
    return reply.type('text/html').send(page(words, words.transaction, hash, body));
  });
  // The kind is both the path segment and the key of the page's title in the words.
  for (const kind of ['address', 'token'] as const) {
    server.get<{ Params: { address: string } }>(
      `/explorer/${kind}/:address`,
      async (request, reply) => {
        // Lowercasing comes first because viem checks the checksum of mixed-case addresses; this
        // way any casing is accepted.
        const address = request.params.address.toLowerCase();
        if (!isAddress(address)) throw new Refusal(404, 'This is no address');
        await chains.open();
        const found =
          kind === 'token'
            ? index.transfersOfToken(address, SHOWN)
            : index.transfersOf({ owner: address, limit: SHOWN });
        const words = wordsFor(request);
        const body = await listOf(found, words);
        return reply.type('text/html').send(page(words, words[kind], address, body));
      },
    );
  }
}
