import { expect, it, vi } from 'vitest';
import { explainRpcError, withRpcFailover } from './rpcFailover';

/** Busy and closed nodes answer in the same form as the chain's own refusals, each in words of its own. */
it.each([
  [200, 429, 'Your app has exceeded its compute units per second capacity.'],
  [403, -32053, 'API key disabled'],
  [502, -32603, 'upstream connect error'],
  [200, -32000, 'connect ECONNREFUSED 10.0.0.7:8545'],
  [200, -32000, 'socket hang up'],
  [200, -32000, 'Request failed with status code 429'],
])('asks the next node where one answers HTTP %i, %i "%s"', async (status, code, message) => {
  vi.stubGlobal('fetch', async (url: string) =>
    url === 'https://a.test'
      ? Response.json({ error: { code, message } }, { status })
      : Response.json({ result: '0x7' }),
  );
  const nodes = ['https://a.test', 'https://b.test'];
  expect(await withRpcFailover(nodes, (ask) => ask('eth_gasPrice'))).toBe('0x7');
});

it.each([
  // The reason is the contract's own.
  ['execution reverted: UNAUTHORIZED', 'tokenRestricted'],
  ['rpc error: code = Unknown desc = insufficient funds', 'insufficientCoin'],
  ['fetch failed', 'nodeFailed'],
  ['invalid sender', 'refusedByNode'],
])('"%s" is told as %s', async (message, reason) => {
  vi.stubGlobal('fetch', async () => Response.json({ error: { code: -32000, message } }));
  const refused = withRpcFailover(['https://a.test'], (ask) => ask('eth_estimateGas'));
  await expect(refused.catch(explainRpcError)).resolves.toMatchObject({ reason });
});
