import { encodeFunctionData, parseEther, parseUnits, toHex, type Hex } from 'viem';
import { contractAbi, contracts } from '@/local/chain/contracts';
import { faucet, GAS_PRICE } from '@/local/chain/localChain';
import { startTestServices } from '@/local/testServices';
import { openTestWallet } from '@/local/wallet/testWallet';
import { createWalletRequests } from '@/local/wallet/walletRequests';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import type { AuthData } from '@/foundation/session/session.types';

export const HARBOR = '31337';

/** Plays the wallet's page: gets the transaction, and returns the parameters of the link back to the app. */
export type Answer = (transaction: Record<string, string>) => Promise<Record<string, string>>;

/** All services, a wallet with money in it, and Ada, whose wallet it is. */
export async function startPayingWorld() {
  const services = await startTestServices();
  const { accounts, gate, chains } = services.context;
  const wallet = openTestWallet(services.settings.dataFolder);
  const request = createWalletRequests(wallet, chains);
  const harbor = (await chains.open()).get(Number(HARBOR));
  if (!harbor) throw new Error('no harbor');
  const payer = wallet.accountOf('okx').address;

  const args = [payer, parseUnits('100', 6)] as const;
  const mint = encodeFunctionData({ abi: contractAbi, functionName: 'mint', args });
  const price = { type: 'legacy', gas: 100_000n, gasPrice: GAS_PRICE } as const;
  const calls = [
    { to: payer, value: parseEther('50') },
    { to: contracts.dollar, data: mint },
  ];
  for (const [at, call] of calls.entries()) {
    const nonce = Object.keys(contracts).length + at;
    const chainId = Number(HARBOR);
    await harbor.send(await faucet.signTransaction({ chainId, nonce, ...call, ...price }));
    await harbor.settled();
  }

  const signIn = (name: string, address?: string): AuthData => {
    const account = accounts.create({ name });
    if (address) gate.wallets.bind(account, address, 'okx');
    const { access_token: accessToken, user, im } = gate.signIn(account);
    return { user: normalizeAuthUserFields(user), im, accessToken, loginMethod: 'okx' };
  };
  const ask = (method: string): Answer => {
    const name = method === 'eth_signTransaction' ? 'signedTx' : 'txHash';
    return async (transaction) => ({
      [name]: String(await request({ method, params: [transaction] })),
    });
  };
  const send = ask('eth_sendTransaction');
  return {
    ...services,
    harbor,
    wallet,
    payer,
    ada: signIn('Ada', payer),
    signIn,
    sign: ask('eth_signTransaction'),
    send,
    /** As a wallet does that speeds up what it has sent: the same payment, for a higher fee. */
    sendAnew(asked: Record<string, string>) {
      const dearer = (fee: string) => toHex(2n * BigInt(fee));
      const fees = Object.entries(asked).filter(([name]) => /price|fee/i.test(name));
      const anew = Object.fromEntries(fees.map(([name, fee]) => [name, dearer(fee)]));
      return send({ ...asked, ...anew });
    },
    coinsOf: async (owner: string) =>
      BigInt(await harbor.request<Hex>('eth_getBalance', [owner, 'latest'])),
  };
}

/** The link by which the wallet's page comes back. */
export async function comeBack(page: string, answer: Answer): Promise<string> {
  const query = new URL(page).searchParams;
  const transaction = JSON.parse(atob(query.get('txB64') ?? '')) as Record<string, string>;
  const state = query.get('state') ?? '';
  return `vorna://okx/sign?${new URLSearchParams({ state, ...(await answer(transaction)) })}`;
}
