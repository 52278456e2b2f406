import type { FastifyInstance } from 'fastify';
import { isHex, toHex } from 'viem';
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import { createConcurrencyLimit } from '@/local/api/concurrencyLimit';
import type { LocalChain } from './localChain';
import { CHAIN_IDS, type LocalChains } from './localChains';
import { ChainError } from './nodeProgram';

/**
 * The methods that a public node answers. Left out are those that change time or balances, and `eth_getLogs`, which
 * would read all logs and which no wallet needs.
 */
const READS = new Set(
  `eth_chainId net_version eth_blockNumber eth_getBalance eth_getCode eth_call eth_estimateGas
  eth_gasPrice eth_maxPriorityFeePerGas eth_feeHistory eth_getTransactionCount
  eth_getBlockByNumber eth_getBlockByHash eth_getTransactionByHash eth_getTransactionReceipt`.split(
    /\s+/,
  ),
);
const LARGEST_BATCH = 50;
/** In bytes: all answers to one request are held until the last one is there. */
const LARGEST_ANSWER = 1024 * 1024;
const callForm = z.object({
  id: z.unknown(),
  method: z.string(),
  params: z.array(z.unknown()).default([]),
});

/** Gas for a trial run of a contract at most, ten times that of a payment, whatever the caller allows. */
const MOST_WORK = toHex(1_000_000);
/** Shares of the fees in each block that a history of fees can tell; the node would answer with millions. */
const MOST_SHARES = 20;
const isTrial = (method: string) => method === 'eth_call' || method === 'eth_estimateGas';

function withinLimits(method: string, params: readonly unknown[]) {
  if (method === 'eth_feeHistory') {
    const [count, newest, shares] = params;
    return [count, newest, Array.isArray(shares) ? shares.slice(0, MOST_SHARES) : shares];
  }
  if (!isTrial(method)) return params;
  const [call, ...block] = params.slice(0, 2);
  return [
    call instanceof Object ? { ...call, gas: MOST_WORK, gasLimit: undefined } : call,
    ...block,
  ];
}

/** Each chain has two endpoints, so that one can be made to hang (see the control door). */
export const endpointsOf = (apiOrigin: string, chainId: number) =>
  ['a', 'b'].map((endpoint) => `${apiOrigin}/rpc/${chainId}/${endpoint}`);

export function registerRpcEndpoints(server: FastifyInstance, chains: LocalChains) {
  // Two limits, so that simple reads don't wait for trial runs of contracts.
  const [inTurn, onTrial] = [createConcurrencyLimit(4), createConcurrencyLimit(4)];
  const answer = async (
    chain: LocalChain,
    caller: string,
    body: unknown,
    largest = LARGEST_ANSWER,
  ) => {
    const { id, method, params } = callForm.parse(body);
    try {
      if (method === 'eth_sendRawTransaction' && isHex(params[0])) {
        return { jsonrpc: '2.0', id, result: await chain.sendForAnybody(params[0], caller) };
      }
      if (!READS.has(method)) throw new ChainError(`The method ${method} is not available`, -32601);
      const ask = () => chain.request(method, withinLimits(method, params), largest);
      return {
        jsonrpc: '2.0',
        id,
        result: await (isTrial(method) ? onTrial : inTurn)(ask, caller),
      };
    } catch (error) {
      if (!(error instanceof ChainError)) throw error;
      return { jsonrpc: '2.0', id, error: { code: error.code, message: error.message } };
    }
  };
  for (const path of CHAIN_IDS.flatMap((id) => endpointsOf('', id))) {
    const id = Number(path.split('/')[2]);
    server.post(path, async ({ body, ip }) => {
      const chain = (await chains.open()).get(id);
      if (!chain) throw new Error(`There is no chain ${id}`);
      if (Array.isArray(body) && body.length > LARGEST_BATCH) {
        throw new Refusal(413, `Ask no more than ${LARGEST_BATCH} questions at once`);
      }
      if (!Array.isArray(body)) return answer(chain, ip, body);
      const answers = [];
      // One after another: all at once would keep everybody else waiting for the last of them.
      const largest = LARGEST_ANSWER / body.length;
      for (const one of body) answers.push(await answer(chain, ip, one, largest));
      return answers;
    });
  }
}
