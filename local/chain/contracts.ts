import { readFileSync } from 'node:fs';
import { encodeDeployData, getContractAddress, parseAbi, type Hex } from 'viem';
import { faucet, GAS_PRICE, type LocalChain } from './localChain';

export const bytecode = JSON.parse(
  readFileSync(new URL('./contracts/contracts.json', import.meta.url), 'utf8'),
) as Record<'Token' | 'FrozenToken' | 'Collection', Hex>;

export const contractAbi = parseAbi([
  'function mint(address to, uint256 amountOrId)',
  'function transfer(address to, uint256 amount) returns (bool)',
]);

/** The faucet deploys them in this order with its first transactions, so the addresses never change. */
const PLAN = {
  dollar: ['Token', 'string, string, uint8', ['Test Dollar', 'TUSD', 6]],
  vorna: ['Token', 'string, string, uint8', ['Vorna Test Coin', 'VTC', 18]],
  frozen: ['FrozenToken', 'string, string', ['Frozen Coin', 'FRZ']],
  postcards: ['Collection', 'string, string, string', ['Postcards', 'CARD', 'nft/']],
} as const;
type ContractName = keyof typeof PLAN;

const names = Object.keys(PLAN) as ContractName[];
export const contracts = Object.fromEntries(
  names.map((name, nonce) => [
    name,
    getContractAddress({ from: faucet.address, nonce: BigInt(nonce) }),
  ]),
) as Record<ContractName, Hex>;

export async function deployContracts(chain: LocalChain, time: number) {
  const raws = names.map((name, nonce) => {
    const [contract, types, args] = PLAN[name];
    const abi = parseAbi([`constructor(${types})`] as readonly string[]);
    const data = encodeDeployData({ abi, bytecode: bytecode[contract], args });
    const price = { gasPrice: GAS_PRICE, gas: 3_000_000n, type: 'legacy' } as const;
    return faucet.signTransaction({ chainId: chain.id, nonce, data, ...price });
  });
  await chain.addBlock(time, await Promise.all(raws));
}
