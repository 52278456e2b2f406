/*
 * Tries the wallet's HTTP interface and the local chain on services that are started once, with
 * transactions that are really signed. The helpers sign, send and wait for the chain to settle;
 * the tests then ask over HTTP, in the messages or at the chain what came of it. Accounts,
 * balances and history are shared, so the order of the tests counts: the search behind made-up
 * payments expects the 1.5 dollars that the first test sends. The test of the lost state closes
 * the chain that the services opened, and the last one therefore opens another.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import {
  encodeDeployData,
  encodeFunctionData,
  getContractAddress,
  parseAbi,
  parseEther,
  parseTransaction,
  parseUnits,
  toHex,
  type Hex,
  type SignedAuthorizationList,
} from 'viem';
import { privateKeyToAccount, type PrivateKeyAccount } from 'viem/accounts';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { TRANSFER_EVENT, type Block } from '@/local/chain/chainIndex';
import { bytecode, contractAbi, contracts } from '@/local/chain/contracts';
import { faucet, GAS_PRICE } from '@/local/chain/localChain';
import { createLocalChains, type Chains } from '@/local/chain/localChains';
import { COIN_PAYMENT_FEE, createPayer } from '@/local/chain/payer';
import { startTestServices } from '@/local/testServices';
import { timeOf } from '@/tests/timeOf';

const HARBOR = 31337;
/**
 * Fixed keys give the same addresses in each run. Ada's address belongs to the signed-in account;
 * Ben's has no owner until the second test binds it to Pest.
 */
const ada = privateKeyToAccount(`0x${'a1'.repeat(32)}`);
const ben = privateKeyToAccount(`0x${'b2'.repeat(32)}`);

let services: Awaited<ReturnType<typeof startTestServices>>;
/**
 * Set before the tests and once more in the last one, after the first chain was closed.
 */
let chains: Chains;
let token = '';

/**
 * Looks the chain up at each call instead of keeping it, so that the helpers follow when the last
 * test puts other chains in place.
 */
const harbor = () => {
  const chain = chains.get(HARBOR);
  if (!chain) throw new Error('no harbor');
  return chain;
};

/**
 * The default bearer is read at each call, so it is the token that the setup has stored by then;
 * another account's token can be passed instead. Without a body nothing is sent along, which a GET
 * request needs, since fetch refuses one that has a body.
 */
async function ask(path: string, method = 'GET', body?: object, bearer = token) {
  const response = await fetch(`${services.settings.apiOrigin}/api/wallet/${path}`, {
    method,
    headers: { Authorization: `Bearer ${bearer}`, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
  });
  const answer = (await response.json()) as { message: string; data: Record<string, unknown> };
  return { status: response.status, ...answer };
}

/**
 * Pays coins, or tokens if a contract is given, and waits for the chain to settle. It gives back
 * the signed bytes besides the hash, so that a test can read the nonce from them and replace the
 * payment.
 */
async function transfer(
  from: PrivateKeyAccount,
  to: string,
  amount: bigint,
  contract?: Hex,
  more: { nonce?: number; gasPrice?: bigint } = {},
) {
  const args = [to as Hex, amount] as const;
  const data = contract && encodeFunctionData({ abi: contractAbi, functionName: 'transfer', args });
  // Counting what is pending, too, gives the next free nonce even while an earlier payment of the
  // same sender still waits.
  const place = [from.address, 'pending'];
  // A token payment goes to the contract with no coins, and its payee and amount are in the call
  // data. Plain coins cost exactly 21,000 gas. What is in `more` comes last and so wins over the
  // counted nonce and the usual price.
  const raw = await from.signTransaction({
    type: 'legacy',
    chainId: HARBOR,
    nonce: Number(await harbor().request('eth_getTransactionCount', place)),
    gas: contract ? 100_000n : 21_000n,
    gasPrice: GAS_PRICE,
    to: contract ?? (to as Hex),
    value: contract ? 0n : amount,
    data,
    ...more,
  });
  const hash = await harbor().send(raw);
  await harbor().settled();
  return { hash, raw };
}

/**
 * Sends a call from Ada, or creates a contract if there is no receiver. A list of authorizations
 * needs a transaction of its own type, which names a highest fee instead of a gas price. The nonce
 * is returned because a new contract's address follows from it.
 */
async function call(to: Hex | undefined, data: Hex, authorizationList?: SignedAuthorizationList) {
  const place = [ada.address, 'pending'];
  const nonce = Number(await harbor().request('eth_getTransactionCount', place));
  const price = authorizationList
    ? ({ type: 'eip7702', maxFeePerGas: GAS_PRICE, authorizationList } as const)
    : ({ type: 'legacy', gasPrice: GAS_PRICE } as const);
  const wanted = { chainId: HARBOR, nonce, to, data, gas: 3_000_000n, ...price };
  await harbor().send(await ada.signTransaction(wanted));
  await harbor().settled();
  return nonce;
}
/**
 * The address is computed from Ada's address and the nonce used, not read from a receipt. It is
 * therefore no proof that the creation succeeded.
 */
const deploy = async (data: Hex) =>
  getContractAddress({ from: ada.address, nonce: BigInt(await call(undefined, data)) });

// Ada gets an account, a bound wallet and a token first, then 1 coin, without which she couldn't
// pay for gas, and 20 dollars. The later amounts start from these.
beforeAll(async () => {
  services = await startTestServices();
  const { accounts, gate, chains: local } = services.context;
  chains = await local.open();
  const account = accounts.create({ name: 'Ada' });
  gate.wallets.bind(account, ada.address, 'okx');
  token = gate.signIn(account).access_token;
  await transfer(faucet, ada.address, parseEther('1'));
  const args = [ada.address, parseUnits('20', 6)] as const;
  const data = encodeFunctionData({ abi: contractAbi, functionName: 'mint', args });
  // The latest count is enough here: the faucet's payment before it has settled, so nothing of the
  // faucet's is waiting.
  const nonce = Number(
    await harbor().request('eth_getTransactionCount', [faucet.address, 'latest']),
  );
  const price = { type: 'legacy', gas: 100_000n, gasPrice: GAS_PRICE } as const;
  await harbor().send(
    await faucet.signTransaction({ chainId: HARBOR, nonce, to: contracts.dollar, data, ...price }),
  );
  await harbor().settled();
});
afterAll(() => services.end());

describe('the wallet index', () => {
  it('tells what a wallet holds, exactly, after each payment', async () => {
    await transfer(ada, ben.address, parseUnits('1.5', 6), contracts.dollar);
    await transfer(ada, ben.address, parseEther('0.1'));
    const { data } = await ask(`tokens/balances?chains=${HARBOR}`);
    // The list must have exactly these two entries. Of 20 dollars 1.5 are gone, which leaves 18.5,
    // worth 18.50. The coins have no expected balance here: besides the 0.1, the fees of both
    // payments have been taken from them.
    expect(data.tokens).toMatchObject([
      { tokenAddress: 'native', symbol: 'HBR', decimals: 18 },
      {
        tokenAddress: contracts.dollar,
        symbol: 'TUSD',
        decimals: 6,
        balance: '18.5',
        valueUsd: '18.50',
      },
    ]);
    // The newest comes first: a page of one holds the later payment of 0.1 coins, and its cursor
    // leads to the 1.5 dollars before it.
    const { data: past } = await ask(`transactions?from=${ben.address}&limit=1`);
    expect(past).toMatchObject({ items: [{ amount: '0.1', symbol: 'HBR' }], hasMore: true });
    const next = await ask(
      `transactions?from=${ben.address}&limit=1&cursor=${String(past.cursor)}`,
    );
    expect(next.data.items).toMatchObject([{ amount: '1.5', symbol: 'TUSD', status: 'success' }]);
  });

  it('tells others where to pay somebody, and somebody that they were paid', async () => {
    const { accounts, gate, im } = services.context;
    const bo = accounts.create({ name: 'Bo' });
    const wallet = privateKeyToAccount(`0x${'d4'.repeat(32)}`);
    gate.wallets.bind(bo, wallet.address, 'okx');
    const profile = await fetch(`${services.settings.apiOrigin}/api/auth/user/${bo.imUserId}`, {
      headers: { Authorization: `Bearer ${token}` },
    });
    expect(await profile.json()).toMatchObject({ data: { walletAddress: wallet.address } });
    // Neither what is worth nothing nor what a blocked person sends is news.
    await transfer(ada, wallet.address, 1n);
    const pest = accounts.create({ name: 'Pest' });
    gate.wallets.bind(pest, ben.address, 'okx');
    // The block has to be in place before Pest's wallet, which is Ben's address, pays.
    im.as(bo.imUserId, 'block', { userIDList: [pest.imUserId] });
    await transfer(faucet, ben.address, parseEther('0.1'));
    await transfer(ben, wallet.address, parseEther('0.03'));
    // The payment that counts is sent last. Once its message is there, the count of one also
    // speaks for the two payments before it.
    await transfer(ada, wallet.address, parseEther('0.02'));
    const news = () =>
      im.as(bo.imUserId, 'getMessages', { conversationID: 'C2Cadministrator' }).messageList;
    await expect.poll(() => JSON.stringify(news())).toMatch(/vorna_wallet_receive.*0\.02.*HBR/);
    expect(news()).toHaveLength(1);
  });

  it('shows a payment on its way once, and as done when the chain has it', async () => {
    // While the chain is held, a payment is accepted but gets into no block, so it can be seen
    // pending.
    harbor().hold(true);
    const { hash } = await transfer(ada, ben.address, parseEther('0.01'));
    const names = { from: ada.address, fromAddress: ada.address, toAddress: ben.address };
    const report = { ...names, chainId: `${HARBOR}`, txHash: hash, amount: '0.01', symbol: 'HBR' };
    const { accounts, gate } = services.context;
    const eve = accounts.create({ name: 'Eve' });
    const { address } = privateKeyToAccount(`0x${'e7'.repeat(32)}`);
    gate.wallets.bind(eve, address, 'okx');
    // The payee knows the payment's hash, too, and may report it first.
    const hers = { ...report, fromAddress: address };
    const { access_token: bearer } = gate.signIn(eve);
    // Eve reports Ada's hash as a payment from her own address. That is accepted, but it must not
    // keep Ada's report of the same hash out of Ada's list.
    expect((await ask('transactions/ingest', 'POST', hers, bearer)).status).toBe(200);
    await ask('transactions/ingest', 'POST', report);
    const newest = async () => {
      const { items } = (await ask('transactions?limit=2')).data as { items: object[] };
      return items;
    };
    // Three entries for a limit of two: the pending payment comes on top of those that the limit
    // counts.
    expect(await newest()).toMatchObject([{ txHash: hash, status: 'pending' }, {}, {}]);
    harbor().hold(false);
    await harbor().settled();
    const [first, second] = await newest();
    expect(first).toMatchObject({ txHash: hash, status: 'success', amount: '0.01' });
    // The payment has moved from the pending ones to those of the chain. If the report outlived
    // that, the same hash would be here a second time.
    expect(second).not.toMatchObject({ txHash: hash });
    // Ada's token with Ben's address as the payer: one can't report payments for a wallet of
    // somebody else.
    const foreign = { ...report, fromAddress: ben.address };
    expect((await ask('transactions/ingest', 'POST', foreign)).status).toBe(403);
    // Looking through it twice for each digit would take minutes, and all others would wait.
    const endless = { ...report, amount: `${'1'.repeat(60_000)}x` };
    expect((await ask('transactions/ingest', 'POST', endless)).status).toBe(400);
  });

  it('shows a payment that was sent anew once, if it is the same', async () => {
    const names = { from: ada.address, fromAddress: ada.address, toAddress: ben.address };
    const payment = { ...names, chainId: `${HARBOR}`, amount: '0.02', symbol: 'HBR' };
    // This hash was never sent to the chain, so its entry can leave the list only by being
    // replaced.
    const former = `0x${'77'.repeat(32)}`;
    await ask('transactions/ingest', 'POST', { ...payment, txHash: former });
    // Sends the given amount but reports 0.02 in each case, and tells whether the former entry is
    // still listed. So the amount on the chain has to decide, not the reported one.
    const reported = async (wei: string) => {
      const { hash } = await transfer(ada, ben.address, parseEther(wei));
      const anew = { ...payment, txHash: hash, replacedTxHash: former };
      await ask('transactions/ingest', 'POST', anew);
      const { items } = (await ask('transactions')).data as { items: { txHash: string }[] };
      return items.some(({ txHash }) => txHash === former);
    };
    // The calls run one after the other, and the order matters. 0.019 is not the reported 0.02, so
    // the former entry stays; the real 0.02 then takes its place. The other way round it would be
    // gone before the first answer.
    expect([await reported('0.019'), await reported('0.02')]).toEqual([true, false]);
  });

  it('shows a payment that its wallet has sped up once, before the app has reported that', async () => {
    harbor().hold(true);
    const wei = parseEther('0.03');
    const { hash, raw } = await transfer(ada, ben.address, wei);
    const names = { from: ada.address, fromAddress: ada.address, toAddress: ben.address };
    const payment = { ...names, chainId: `${HARBOR}`, amount: '0.03', symbol: 'HBR' };
    await ask('transactions/ingest', 'POST', { ...payment, txHash: hash });
    // The same nonce at twice the price makes the chain take this payment instead of the first.
    // Without the nonce it would be a second payment after it.
    const dearer = { nonce: parseTransaction(raw).nonce, gasPrice: 2n * GAS_PRICE };
    const anew = await transfer(ada, ben.address, wei, undefined, dearer);
    harbor().hold(false);
    await harbor().settled();
    const { items } = (await ask('transactions')).data as { items: { amount: string }[] };
    // The first hash was reported and the second wasn't, yet one entry of 0.03 must be left, with
    // the hash that the chain has taken.
    expect(items.filter(({ amount }) => amount === '0.03')).toMatchObject([{ txHash: anew.hash }]);
  });

  it('hides, shows and imports tokens, with what their contracts say of themselves', async () => {
    const place = `tokens/${HARBOR}/${contracts.dollar.toLowerCase()}/visibility`;
    await ask(place, 'PUT', { isVisible: false });
    const lists = await ask(`tokens/manage-list?chains=${HARBOR}`);
    expect(lists.data.hiddenTokens).toMatchObject([{ symbol: 'TUSD' }]);
    await ask(place, 'PUT', { isVisible: true });
    // The decimals and the symbol are false on purpose: the import has to answer with FRZ and 18,
    // as the contract itself says.
    const wrong = {
      chainId: `${HARBOR}`,
      tokenAddress: contracts.frozen,
      decimals: '2',
      symbol: 'X',
    };
    await ask('tokens/import', 'POST', wrong);
    const { data } = await ask('tokens/balances');
    expect(data.tokens).toContainEqual(
      expect.objectContaining({ symbol: 'FRZ', decimals: 18, balance: '0', isImported: true }),
    );
    // Ben's address has no contract, so the call for a name gives empty data. That can't be
    // decoded, and the token's facts are undefined.
    const nothing = await ask('tokens/import', 'POST', { ...wrong, tokenAddress: ben.address });
    expect(nothing).toMatchObject({ status: 400, message: 'There is no token at this address' });
  });

  it('finds real payments at once behind the thousands that contracts have made up', async () => {
    const { store } = services.context;
    const made = `WITH RECURSIVE n(at) AS (SELECT 1 UNION ALL SELECT at + 1 FROM n WHERE at < 60000)`;
    const victim = ben.address.toLowerCase();
    // Adds 60,000 payments to Ben, 60 for each of 1000 tokens. Their time is a minute ahead, so
    // they come before the real ones in a list with the newest first, and a search has to get past
    // them.
    store.run(
      `INSERT INTO chain_transfers
         (chain, hash, position, token, sender, recipient, amount, isNft, status, time, signer)
       ${made} SELECT ?1, '0xjunk' || at, 0, '0xtoken' || (at % 1000), '0xpest', ?2, '1', 0, 'success',
         unixepoch() + 60, '0xpest' FROM n`,
      ...[HARBOR, victim],
    );
    const looks = [
      `transactions?from=${ben.address}`,
      `transactions?from=${ben.address}&tokenAddress=${contracts.dollar}`,
    ];
    const look = () => Promise.all(looks.map((path) => ask(path)));
    await expect.poll(() => timeOf(look)).toBeLessThan(60);
    const [all, dollars] = await look();
    expect(all?.data.items).toContainEqual(expect.objectContaining({ symbol: 'HBR' }));
    expect(dollars?.data.items).toMatchObject([{ symbol: 'TUSD', amount: '1.5' }]);
    // The tests share one store, so the made-up rows must go before the next one reads it.
    store.run("DELETE FROM chain_transfers WHERE sender = '0xpest'");
  });

  it('believes the chain alone, and no contract that only says so', async () => {
    const { accounts, gate, im } = services.context;
    const victim = accounts.create({ name: 'Vic' });
    const wallet = privateKeyToAccount(`0x${'e5'.repeat(32)}`);
    gate.wallets.bind(victim, wallet.address, 'okx');
    const claim = { chainId: HARBOR, fromAddress: ada.address, toAddress: wallet.address };
    const report = { ...claim, txHash: `0x${'ab'.repeat(32)}`, amount: '1000', symbol: 'TUSD' };
    // No transaction has this hash. The report is accepted all the same, but must appear neither
    // in Vic's history nor in his messages.
    expect((await ask('transactions/ingest', 'POST', report)).status).toBe(200);

    // Name, symbol and decimals can be chosen freely by whoever creates a token. What tells this
    // one from the real dollar is its address.
    const args = ['Test Dollar', 'TUSD', 6] as const;
    const abi = parseAbi(['constructor(string, string, uint8)']);
    const fake = await deploy(encodeDeployData({ abi, bytecode: bytecode.Token, args }));
    const minted = [wallet.address, 1_000_000n] as const;
    await call(fake, encodeFunctionData({ abi: contractAbi, functionName: 'mint', args: minted }));
    await transfer(ada, wallet.address, 0n, contracts.dollar);
    // Its only log has the name of a transfer, and nothing of what belongs to one.
    await deploy(`0x7f${TRANSFER_EVENT.slice(2)}60006000a100`);
    // It tells of 200 payments by as many people.
    const payment = `73${wallet.address.slice(2)}817f${TRANSFER_EVENT.slice(2)}60206000a3`;
    const flood = await deploy(`0x600160005260c85b${payment}60019003806007570000`);
    const { index } = services.context.chains;
    // The contract logs 200 payments in one transaction, and the index gives back 20 of them.
    expect(index.transfersOfToken(flood.toLowerCase(), 200)).toHaveLength(20);
    await transfer(ada, wallet.address, parseEther('0.001'));

    const seen = async (place = '') => {
      const { data } = await ask(`transactions?from=${wallet.address}${place}`);
      return (data.items as { symbol: string }[]).map(({ symbol }) => symbol);
    };
    // The coins sent last are all that is left. The reported 1000 dollars, the minted imitation,
    // the payment of zero and the flood don't show.
    expect(await seen()).toEqual(['HBR']);
    // Transactions that the owner has signed are always in their history, even with unknown tokens.
    const own = [ada.address, 9n] as const;
    await call(fake, encodeFunctionData({ abi: contractAbi, functionName: 'mint', args: own }));
    await transfer(ada, ben.address, 9n, fake);
    const { data: past } = await ask(`transactions?from=${ada.address}&limit=1`);
    const sent = { symbol: 'TUSD?', toAddress: ben.address.toLowerCase() };
    expect(past.items).toContainEqual(expect.objectContaining(sent));
    // Asking for one token by its address shows it without an import. The question mark sets its
    // symbol apart from that of the real dollar.
    expect(await seen(`&tokenAddress=${fake}`)).toEqual(['TUSD?']);
    // Ada imports the token, and Ada is also the one who looks at Vic's history: the import of
    // whoever asks is what counts. The coins stay first, since they came after the minted tokens.
    await ask('tokens/import', 'POST', { chainId: `${HARBOR}`, tokenAddress: fake });
    expect(await seen()).toEqual(['HBR', 'TUSD?']);
    const told = () =>
      im.as(victim.imUserId, 'getMessages', { conversationID: 'C2Cadministrator' }).messageList;
    await expect.poll(() => JSON.stringify(told())).toContain('HBR');
    // The import doesn't bring a late message: Vic has been told of the coins alone.
    expect(told()).toHaveLength(1);
  });
});

describe('the chain', () => {
  it('goes on while somebody asks for endless work, or for answers that would fill the memory', async () => {
    // Hides the outer helper of the same name. This one sends plain JSON-RPC over HTTP without a
    // token, as anybody could.
    const ask = async (method: string, ...params: unknown[]) => {
      const response = await fetch(`${services.settings.apiOrigin}/rpc/${HARBOR}/a`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ id: 1, method, params }),
      });
      return response.json();
    };
    const endless = { data: '0x5b600056', gas: '0xffffffffffff' };
    expect(await ask('eth_call', endless, 'latest')).toHaveProperty('error');
    // A payer's request isn't held up by many slow ones.
    const slow = { data: '0x5b620fffff60002050600056' };
    // The crowd is on its way before the payer asks. Waiting for it at the end counts it in the
    // measured time and leaves none of it running when the poll tries again.
    const behindCrowd = async () => {
      const crowd = Array.from({ length: 50 }, () => ask('eth_call', slow, 'latest'));
      expect(await ask('eth_estimateGas', { to: ada.address })).toHaveProperty('result');
      await Promise.all(crowd);
    };
    await expect.poll(() => timeOf(behindCrowd)).toBeLessThan(10_000);
    // Hundreds of invalid payments are checked one by one, so that other requests are answered between them.
    const unsigned = `0x02f97530${'c0'.repeat(30_000)}`;
    const payments = Array.from({ length: 100 }, () => ask('eth_sendRawTransaction', unsigned));
    // Counts the payments answered so far. If the checks ran without a break, the request for the
    // chain's id would get its turn after all 100; here fewer than 50 may be done by then.
    let answered = 0;
    for (const payment of payments) void payment.then(() => (answered += 1));
    await Promise.any(payments);
    expect(await ask('eth_chainId')).toHaveProperty('result');
    expect(answered).toBeLessThan(50);
    await Promise.all(payments);
    // Its receipt has 5000 empty logs.
    await deploy('0x6113885b60006000a0600190038060035700');
    // Deploying gives an address and no hash, so the hash is taken from the newest block. The
    // block is asked for directly, while the receipt goes over HTTP, where the size of an answer
    // is limited.
    const { transactions } = await harbor().request<Block>('eth_getBlockByNumber', [
      'latest',
      true,
    ]);
    const receipt = await ask('eth_getTransactionReceipt', transactions[0]?.hash);
    expect(receipt).toMatchObject({ error: { message: 'The answer is too large' } });
  });

  it('lets everybody pay at the usual price while somebody fills whole blocks', async () => {
    const place = [ada.address, 'pending'];
    const first = Number(await harbor().request('eth_getTransactionCount', place));
    const price = { type: 'legacy', gas: 15_000_000n, gasPrice: 2n * GAS_PRICE } as const;
    const endless = { ...price, chainId: HARBOR, data: '0x5b600056' } as const;
    // The four follow each other without a gap and aren't waited for, so that they compete with
    // the next payment at twice its price.
    for (const nonce of [first, first + 1, first + 2, first + 3]) {
      await harbor().send(await ada.signTransaction({ ...endless, nonce }));
    }
    // The faucet is another sender, so its payment doesn't have to wait for Ada's nonces, just for
    // room in a block.
    const { hash } = await transfer(faucet, ben.address, 1n);
    await expect
      .poll(() => harbor().request('eth_getTransactionReceipt', [hash]))
      .toMatchObject({ status: '0x1' });
  });

  it('keeps what waits for an earlier payment, and forgets what was replaced', async () => {
    const place = [ada.address, 'pending'];
    const next = Number(await harbor().request('eth_getTransactionCount', place));
    const send = async (nonce: number, price: bigint) => {
      const wanted = { type: 'legacy', chainId: HARBOR, gas: 21_000n, to: ben.address } as const;
      return harbor().send(
        await ada.signTransaction({ ...wanted, nonce, gasPrice: price * GAS_PRICE }),
      );
    };
    // Nothing has the nonce before these two yet, so neither can go into a block. The second has
    // the same nonce at twice the price and pushes out the first.
    const hashes = [await send(next + 1, 1n), await send(next + 1, 2n)];
    // A block is made while Ada's payment waits for its turn, and the payment must outlast that.
    await transfer(faucet, ben.address, 1n);
    await send(next, 1n);
    await harbor().settled();
    expect(hashes.map(harbor().knows)).toEqual([false, true]);
    // By such counts the app finds what has taken a payment's place.
    const newest = Number(await harbor().request('eth_blockNumber'));
    const countAt = (block: number) =>
      harbor().request('eth_getTransactionCount', [ada.address, toHex(block)]);
    // Sending the missing nonce frees the waiting one, and both go into the newest block. Ada's
    // count is therefore `next` in the block before and `next + 2` in this one.
    expect(await Promise.all([newest - 1, newest].map(countAt))).toEqual([
      toHex(next),
      toHex(next + 2),
    ]);
    // Thousands could wait for good, and each start would begin with them.
    const form = { type: 'legacy', chainId: HARBOR, gas: 21_000n, gasPrice: GAS_PRICE } as const;
    // A gap of one was accepted above; a gap of a thousand is refused when it comes through the
    // way that is open to anybody.
    const early = await ada.signTransaction({ ...form, to: ben.address, nonce: next + 1000 });
    await expect(harbor().sendForAnybody(early)).rejects.toThrow('nonce');
  });

  it('is the same after its node and its saved state are gone', async () => {
    const { store, settings } = services.context;
    const before = await harbor().request('eth_getBalance', [ada.address, 'latest']);
    const { hash } = await transfer(ada, ben.address, 1n);
    const place = [ada.address, 'latest'];
    const nonce = Number(await harbor().request('eth_getTransactionCount', place));
    const wanted = { chainId: HARBOR, nonce, gas: 21_000n, gasPrice: GAS_PRICE, to: ben.address };
    // The node takes it with a byte too many, and nobody could read it at the next start.
    const unreadable = `${await ada.signTransaction({ type: 'legacy', ...wanted })}00` as const;
    await expect(harbor().send(unreadable)).rejects.toThrow();
    await harbor().close();
    rmSync(join(settings.dataFolder, `chain-${HARBOR}.state`));
    // The same store and folder are used again, so the chain has to be built anew from what they
    // still hold without the state file.
    const again = createLocalChains(store, settings.dataFolder);
    const reopened = (await again.open()).get(HARBOR);
    const balance = await reopened?.request<Hex>('eth_getBalance', [ada.address, 'latest']);
    // Exactly the 1 wei and the fee for 21,000 gas are missing. Had the unreadable payment gone
    // through, its fee would be missing, too. If the chain didn't open, the balance would count as
    // 0 and fail here.
    expect(BigInt(balance ?? 0)).toBe(BigInt(String(before)) - 1n - 21_000n * GAS_PRICE);
    expect(await reopened?.request('eth_getTransactionByHash', [hash])).toMatchObject({ hash });
    await again.close();
  });

  it('pays many at the same instant, each reference once, and ends at nothing', async () => {
    const { store, settings } = services.context;
    const local = createLocalChains(store, settings.dataFolder);
    chains = await local.open();
    const pot = privateKeyToAccount(`0x${'c3'.repeat(32)}`);
    const share = parseEther('0.001');
    // Exactly enough for ten payments with their fees, so one payment too many or a higher fee
    // would show.
    await transfer(faucet, pot.address, 10n * (share + COIN_PAYMENT_FEE));
    const payer = createPayer(store, harbor(), pot);
    // Twelve claims start together, with 3 and 7 in them twice. A repeated reference gets the hash
    // of its first payment, which leaves ten different hashes.
    const claims = [...Array(10).keys(), 3, 7].map((claim) =>
      payer.pay({ reference: `claim ${claim}`, to: ben.address, amount: share }),
    );
    expect(new Set(await Promise.all(claims)).size).toBe(10);
    await harbor().settled();
    // Nothing is left over, so each payment has cost its whole planned fee, and the next claim has
    // to fail.
    expect(await harbor().request('eth_getBalance', [pot.address, 'latest'])).toBe('0x0');
    await expect(
      payer.pay({ reference: 'one more', to: ben.address, amount: share }),
    ).rejects.toThrow();

    // The payee's wallet may have a program, which runs at each payment and costs gas.
    const smart = privateKeyToAccount(`0x${'d4'.repeat(32)}`);
    const contractAddress = await deploy('0x656000600055006000526006601af3');
    // An authorization holds just for the account's current nonce. This account has received
    // payments but sent none, so that is 0.
    const permit = await smart.signAuthorization({ contractAddress, chainId: HARBOR, nonce: 0 });
    // Ada sends the permit and pays for it; the other account only had to sign.
    await call(smart.address, '0x', [permit]);
    // Again one share and one fee: running the payee's program has to fit into the same fee as a
    // plain payment.
    await transfer(faucet, pot.address, share + COIN_PAYMENT_FEE);
    await payer.pay({ reference: 'smart', to: smart.address, amount: share });
    await harbor().settled();
    expect(await harbor().request('eth_getBalance', [smart.address, 'latest'])).not.toBe('0x0');
    await local.close();
  });
});
