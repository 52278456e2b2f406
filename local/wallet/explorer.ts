import type { FastifyInstance } from 'fastify';
import { isAddress } from 'viem';
import { Refusal } from '@/local/api/answers';
import type { ChainIndex, Transfer } from '@/local/chain/chainIndex';
import type { LocalChains } from '@/local/chain/localChains';
import { networkOf, type Holdings } from './holdings';
import { inUnits } from './units';

const SHOWN = 50;
const STYLE = `<style>p{overflow-wrap:anywhere}table{width:100%;border-collapse:collapse;font-size:14px}td,th{padding:8px 8px 8px 0;text-align:left;vertical-align:top;overflow-wrap:anywhere;border-bottom:1px solid light-dark(#e8eaee,#3d4149)}</style>`;

const page = (title: string, body: string) =>
  `<!doctype html><html lang="en"><head><meta charset="utf-8"><title>${title}</title>` +
  `<meta name="viewport" content="width=device-width, initial-scale=1"><link rel="stylesheet" href="/pages/document.css">${STYLE}` +
  `</head><body><main><h1>${title}</h1>${body}</main></body></html>`;

const short = (text: string) => `${text.slice(0, 8)}…${text.slice(-6)}`;
const link = (kind: 'tx' | 'address', text: string) =>
  `<a href="/explorer/${kind}/${text}">${short(text)}</a>`;

/** Shows what stands on the chains of this machine, as the public chains have their explorers. */
export function registerExplorer(
  server: FastifyInstance,
  chains: LocalChains,
  index: ChainIndex,
  { describe }: Holdings,
) {
  async function rowOf(transfer: Transfer) {
    const chain = (await chains.open()).get(transfer.chain);
    const facts = chain && !transfer.isNft && (await describe(chain, transfer.token));
    // Whoever issues a token chooses its symbol.
    const symbol = facts ? facts.symbol.replace(/[^\w.-]/g, '') : `#${transfer.amount}`;
    const amount = facts ? `${inUnits(transfer.amount, facts.decimals)} ${symbol}` : symbol;
    const time = new Date(transfer.time * 1000).toISOString().slice(0, 16).replace('T', ' ');
    const { hash, sender, recipient, status } = transfer;
    const cells = [
      link('tx', hash),
      `${networkOf(transfer.chain).chainName}<br>${time}`,
      `${link('address', sender)}<br>→ ${link('address', recipient)}`,
      `${amount}<br>${status}`,
    ];
    return `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`;
  }
  const tableOf = async (transfers: readonly Transfer[]) => {
    const rows = await Promise.all(transfers.map(rowOf));
    return rows.length ? `<table>${rows.join('')}</table>` : '<p>Nothing has moved here yet.</p>';
  };

  server.get<{ Params: { hash: string } }>('/explorer/tx/:hash', async ({ params }, reply) => {
    const hash = params.hash.toLowerCase();
    if (!/^0x[0-9a-f]{64}$/.test(hash)) throw new Refusal(404, 'This is no transaction');
    await chains.open();
    const body = `<p>${hash}</p>${await tableOf(index.transfersIn(hash))}`;
    return reply.type('text/html').send(page('Transaction', body));
  });
  for (const kind of ['address', 'token'] as const) {
    server.get<{ Params: { address: string } }>(
      `/explorer/${kind}/:address`,
      async ({ params }, reply) => {
        const address = params.address.toLowerCase();
        if (!isAddress(address)) throw new Refusal(404, 'This is no address');
        await chains.open();
        const found =
          kind === 'token'
            ? index.transfersOfToken(address, SHOWN)
            : index.transfersOf({ owner: address, limit: SHOWN });
        const title = kind === 'token' ? 'Token' : 'Address';
        return reply
          .type('text/html')
          .send(page(title, `<p>${address}</p>${await tableOf(found)}`));
      },
    );
  }
}
