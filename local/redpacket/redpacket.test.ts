/*
 * Exercises red packets from end to end: requests go to the HTTP API of locally started services,
 * and payments to a local chain. A typical test creates a quote, signs its payment, reports it for
 * funding and claims shares, then compares answers, chain balances and chat messages. The four
 * people, their group, the chain and the clock are shared and set up once, so earlier red packets
 * and balances are still there in later tests. Whatever the services do by themselves, such as
 * refunds, is awaited by polling.
 */
import {
  concat,
  encodeFunctionData,
  erc20Abi,
  keccak256,
  parseEther,
  parseTransaction,
  parseUnits,
  type Hex,
} from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Account } from '@/local/accounts/accounts';
import { TRANSFER_EVENT } from '@/local/chain/chainIndex';
import { contractAbi, contracts } from '@/local/chain/contracts';
import { faucet, GAS_PRICE, type LocalChain } from '@/local/chain/localChain';
import { setClockAhead } from '@/local/control/clock';
import { startTestServices } from '@/local/testServices';
import { timeOf } from '@/tests/timeOf';
import { splitByLuck, splitEvenly } from './shares';

/**
 * As long as a red packet stays open once it is funded, so a clock moved ahead by more than this
 * makes it expire.
 */
const DAY_MS = 24 * 3_600_000;

interface Person {
  account: Account;
  wallet: ReturnType<typeof privateKeyToAccount>;
  /**
   * The access token sent as `Bearer` with each request, not a coin or contract.
   */
  token: string;
}
/**
 * Typed for the fields read most often; a test that takes others out of an answer casts it first.
 */
type Answer = Record<'redpacketId' | 'status' | 'amountWei', string>;

let services: Awaited<ReturnType<typeof startTestServices>>;
let harbor: LocalChain;
let people: Person[];
let group = '';
const person = (at: number) => people[at] as Person;

/**
 * The presence of `body` picks the method, so a claim passes `{}` to become a POST. A refusal
 * doesn't throw: its HTTP status is returned for the test to compare.
 */
async function ask(who: Person, path: string, body?: object) {
  const response = await fetch(`${services.settings.apiOrigin}/api/redpacket/${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: `Bearer ${who.token}`, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
  });
  const { data, message } = (await response.json()) as { data: Answer; message: string };
  return { status: response.status, data, message };
}

/**
 * Signs without sending. `more` is spread last, so a given nonce or gas price wins over the
 * defaults.
 */
async function sign(
  from: Person['wallet'],
  to: string | undefined,
  value: bigint,
  data?: Hex,
  more: { nonce?: number; gasPrice?: bigint } = {},
) {
  // Counting pending transactions gives the next free nonce even before a block is made. Two
  // payments signed before either is sent would get the same nonce, so each one is sent before the
  // next is signed.
  const place = [from.address, 'pending'];
  return from.signTransaction({
    type: 'legacy',
    chainId: harbor.id,
    nonce: Number(await harbor.request('eth_getTransactionCount', place)),
    gas: data ? 100_000n : 21_000n,
    gasPrice: GAS_PRICE,
    to: to as Hex,
    value,
    data,
    ...more,
  });
}

const coins = async (address: string) =>
  BigInt(await harbor.request<Hex>('eth_getBalance', [address, 'latest']));
/**
 * Asks the dollar contract itself; the answer is in its smallest unit, so 5.5 dollars are 5500000.
 */
const dollars = async (address: string) => {
  const call = { abi: erc20Abi, functionName: 'balanceOf', args: [address as Hex] } as const;
  const data = encodeFunctionData(call);
  return BigInt(await harbor.request<Hex>('eth_call', [{ to: contracts.dollar, data }, 'latest']));
};

/**
 * `order` overrides any default, while `from` follows `who`: the wallet that is named here is the
 * only one whose payment will count.
 */
const create = async (order: object = {}, who = person(0)) => {
  const { data, status, message } = await ask(who, 'create', {
    from: who.wallet.address,
    chainId: String(harbor.id),
    tokenAddress: 'native',
    amount: '0.01',
    count: 3,
    type: 'lucky',
    chatId: group,
    chatType: 'group',
    coverText: 'Lunch is on me',
    ...order,
  });
  // Stops a test here when the quote is refused, instead of at some later step with missing
  // fields.
  expect([status, message]).toEqual([200, 'ok']);
  return data as unknown as Record<'redpacketId' | 'platformAddress' | 'fundAmountWei', string>;
};
/**
 * Signs with the first person's wallet, so it suits only quotes made by that person. Nothing is
 * sent until `report` is called, and calling it again reports the very same transaction.
 */
async function pay(quote: Awaited<ReturnType<typeof create>>) {
  const { platformAddress, fundAmountWei, redpacketId } = quote;
  const signedTx = await sign(person(0).wallet, platformAddress, BigInt(fundAmountWei));
  const report = () => ask(person(0), `${redpacketId}/fund`, { signedTx });
  return { signedTx, report };
}
/**
 * Reads a conversation as `who` sees it. Messages without custom data become empty strings, so the
 * results can be joined and searched.
 */
const talk = (who: Person, conversationID: string) =>
  services.context.im
    .as(who.account.imUserId, 'getMessages', { conversationID })
    .messageList.map(({ payload }) => (payload as { data?: string }).data ?? '');

beforeAll(async () => {
  services = await startTestServices();
  const { accounts, gate, im, chains } = services.context;
  harbor = (await chains.open()).get(31337) as LocalChain;
  people = ['Ada', 'Ben', 'Cleo', 'Dan'].map((name, at) => {
    const account = accounts.create({ name });
    // Two hex digits repeated 32 times make a 32-byte key: the first person has "a0a0…", the
    // second "a1a1…". This holds for up to ten people.
    const wallet = privateKeyToAccount(`0x${`a${at}`.repeat(32)}`);
    // A claim is refused with 400 when the account has no wallet to pay into.
    gate.wallets.bind(account, wallet.address, 'okx');
    return { account, wallet, token: gate.signIn(account).access_token };
  });
  const memberList = people.map(({ account }) => ({ userID: account.imUserId }));
  group = im.groups.create(person(0).account.imUserId, {
    name: 'Lunch',
    type: 'Public',
    memberList,
  }).groupID;
  // Only the first person gets coins and dollars; the others receive red packets or merely name
  // payments. This transfer is sent before the minting is signed, as both take their nonce from
  // the faucet.
  await harbor.send(await sign(faucet, person(0).wallet.address, parseEther('1')));
  const args = [person(0).wallet.address, parseUnits('20', 6)] as const;
  const mint = encodeFunctionData({ abi: contractAbi, functionName: 'mint', args });
  await harbor.send(await sign(faucet, contracts.dollar, 0n, mint));
  await harbor.settled();
});
afterAll(async () => {
  // A test that fails midway never reaches its own reset of the clock.
  setClockAhead(0);
  await services.end();
});

it('three take it at the same instant, and not a wei is left or missing', async () => {
  const quote = await create();
  const { report } = await pay(quote);
  const reports = await Promise.all([report(), report()]);
  // The second one may come while the network still works on the first.
  expect(reports.map(({ status }) => status)).toEqual([200, 200]);
  expect(reports[0]?.data.status).toBe('funded');
  const id = quote.redpacketId;
  const before = await coins(person(1).wallet.address);
  const ben = person(1);
  const first = await ask(ben, `${id}/claim`, {});
  const others = [person(0), person(2), person(3), ben];
  const claims = [first, ...(await Promise.all(others.map((who) => ask(who, `${id}/claim`, {}))))];
  // Ben has one share, so two are left for three people: one of them gets 410. Ben gets 409 even
  // if all is gone by then, because an earlier claim is checked before the status.
  expect(claims.map(({ status }) => status).sort()).toEqual([200, 200, 200, 409, 410]);
  const taken = claims.filter(({ status }) => status === 200).map(({ data }) => data);
  expect(taken.map(({ status }) => status)).toEqual(['success', 'success', 'success']);
  const sum = taken.reduce((all, { amountWei }) => all + BigInt(amountWei), 0n);
  expect(sum).toBe(parseEther('0.01'));
  expect(await coins(quote.platformAddress)).toBe(0n);
  // The whole share arrives: the fee for paying it out comes from the giver's deposit.
  expect(await coins(ben.wallet.address)).toBe(before + BigInt(first.data.amountWei));

  const { items } = (await ask(person(1), `states?ids=${id},unknown`)).data as unknown as {
    items: { status: string; claims: object[] }[];
  };
  // The unknown id is left out, and Ben sees his own claim alone, though three were made.
  expect(items).toMatchObject([
    { status: 'completed', claims: [{ amountWei: first.data.amountWei }] },
  ]);

  const cards = talk(person(2), `GROUP${group}`).join();
  expect(cards).toContain('Lunch is on me');
  expect(cards.match(/"tipType":"claim"/g)).toHaveLength(3);
  expect(talk(person(0), 'C2Cadministrator').join()).toContain('vorna_redpacket_settlement');
});

it('pays out tokens whole, and only to the one they are for', async () => {
  const target = person(2).account;
  const quote = await create({
    type: 'exclusive',
    tokenAddress: contracts.dollar,
    amount: '5.5',
    targetUserId: String(target.id),
    targetUserNickname: 'Ben',
  });
  const args = [quote.platformAddress as Hex, BigInt(quote.fundAmountWei)] as const;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args });
  const hash = await harbor.send(await sign(person(0).wallet, contracts.dollar, 0n, data));
  await ask(person(0), `${quote.redpacketId}/fund`, { txHash: hash });
  // The order called the target "Ben", but the third person is Cleo: the name shown is the
  // account's, not the one in the request.
  expect((await ask(person(1), quote.redpacketId)).data).toMatchObject({
    targetUserNickname: 'Cleo',
  });
  expect((await ask(person(1), `${quote.redpacketId}/claim`, {})).status).toBe(422);
  expect((await ask(person(2), `${quote.redpacketId}/claim`, {})).data).toMatchObject({
    amount: '5.5',
    status: 'success',
  });
  expect(await dollars(person(2).wallet.address)).toBe(parseUnits('5.5', 6));
  expect(await dollars(quote.platformAddress)).toBe(0n);
});

it('one payment is one red packet, and money that belongs to none comes back', async () => {
  const [first, second] = [await create(), await create()];
  const { signedTx, report } = await pay(first);
  await report();
  // Both quotes ask for the same amount at the same address, so only the record of the hash tells
  // that this payment is used up.
  const again = await ask(person(0), `${second.redpacketId}/fund`, { signedTx });
  expect(again.status).toBe(409);
  const wrong = await sign(person(0).wallet, second.platformAddress, 5n);
  expect((await ask(person(0), `${second.redpacketId}/fund`, { signedTx: wrong })).status).toBe(
    422,
  );

  // An invented token that reports a payment to us isn't sent back: the fees would cost more than it is worth.
  const dollarPot = (await create({ tokenAddress: contracts.dollar })).platformAddress;
  // Sending tokens back would cost this address coins for gas, so an unchanged balance shows that
  // nothing was sent.
  const fuel = await coins(dollarPot);
  const madeUp = concat([
    '0x600160005273',
    dollarPot as Hex,
    '0x337f',
    TRANSFER_EVENT,
    '0x60206000a300',
  ]);
  await harbor.send(await sign(person(0).wallet, undefined, 0n, madeUp));
  await harbor.send(await sign(person(0).wallet, second.platformAddress, parseEther('0.3')));
  await harbor.settled();
  // These services may have rested for long meanwhile.
  setClockAhead(9 * DAY_MS);
  // The first red packet's money lies at this address too. It reaches zero only when that one has
  // expired and been refunded, and the unreported 0.3 has been returned.
  await expect.poll(() => coins(second.platformAddress)).toBe(0n);
  expect(await coins(dollarPot)).toBe(fuel);
  setClockAhead(0);
});

it('takes a payment that was sent anew under another hash, once, and no other', async () => {
  const { platformAddress: pot, fundAmountWei, redpacketId } = await create();
  const fund = (txHash: string, id = redpacketId) => ask(person(0), `${id}/fund`, { txHash });
  const pays = async (to: string) => {
    const hash = await harbor.send(await sign(person(0).wallet, to, BigInt(fundAmountWei)));
    await harbor.settled();
    return hash;
  };
  // The chain doesn't know this hash, so no nonce is stored with it. The real payment can't be
  // matched by nonce later and has to be reported.
  expect((await fund(keccak256('0x01'))).data.status).toBe('pending');
  // A second unknown payment, and one to another wallet.
  expect((await fund(keccak256('0x02'))).status).toBe(409);
  const other = await pays(person(1).wallet.address);
  expect((await fund(other)).status).toBe(409);
  const right = await pays(pot);
  expect((await fund(right)).data).toMatchObject({ status: 'funded', txHash: right });
  expect((await fund(other)).status).toBe(409);
  const { redpacketId: second } = await create();
  expect((await fund(keccak256('0x03'), second)).data.status).toBe('pending');
  // The second red packet still waits for an unknown payment and could be paid anew, but this hash
  // already belongs to the first one, which has the same payer.
  expect((await fund(right, second)).status).toBe(409);
});

it('a red packet comes whose payment its wallet has sped up, though the app is closed and reports nothing', async () => {
  const { platformAddress: pot, fundAmountWei, redpacketId } = await create();
  harbor.hold(true);
  const first = await sign(person(0).wallet, pot, BigInt(fundAmountWei));
  await ask(person(0), `${redpacketId}/fund`, { txHash: await harbor.send(first) });
  // The same nonce makes this a replacement of the held payment, and the doubled gas price lets it
  // win. The services find the red packet by the nonce stored at the report.
  const dearer = { nonce: parseTransaction(first).nonce, gasPrice: 2n * GAS_PRICE };
  await harbor.send(await sign(person(0).wallet, pot, BigInt(fundAmountWei), undefined, dearer));
  harbor.hold(false);
  const detail = async () => (await ask(person(0), redpacketId)).data.status;
  await expect.poll(detail).toBe('funded');
});

it('nobody takes the payment of another for a red packet of their own', async () => {
  const [theirs, own] = [await create({}, person(1)), await create()];
  const { signedTx, report } = await pay(own);
  const txHash = await harbor.send(signedTx);
  // The chain knows this transaction by now, and its sender isn't the payer of Ben's red packet.
  expect((await ask(person(1), `${theirs.redpacketId}/fund`, { txHash })).status).toBe(422);
  expect((await report()).data.status).toBe('funded');
});

it('a payment pays for its sender’s red packet, whoever has named it first', async () => {
  const [theirs, own] = [await create({}, person(1)), await create()];
  const { signedTx, report } = await pay(own);
  // A transaction's hash is that of its signed bytes, so it can be named before the network has
  // seen it. Ben's claim to it is pending until the signed payment arrives and takes the hash from
  // his red packet.
  const txHash = keccak256(signedTx);
  expect((await ask(person(1), `${theirs.redpacketId}/fund`, { txHash })).data.status).toBe(
    'pending',
  );
  expect((await report()).data.status).toBe('funded');
  expect((await ask(person(1), `${theirs.redpacketId}/fund`, { txHash })).status).toBe(422);
});

it('a chat full of red packets is drawn at once for somebody who is in a thousand groups', async () => {
  const { groups } = services.context.im;
  for (let at = 0; at < 1000; at += 1) {
    const open = { name: `Club ${at}`, type: 'Public', joinOption: 'FreeAccess' } as const;
    groups.join(person(2).account.imUserId, groups.create('administrator', open).groupID);
  }
  // These stay unpaid, in the status "created", so they don't count towards the limit on awaited
  // payments in the next test.
  const quotes = await Promise.all(Array.from({ length: 50 }, () => create({}, person(3))));
  const ids = quotes.map(({ redpacketId }) => redpacketId).join();
  const read = () => ask(person(2), `states?ids=${ids}`);
  // Reading all groups for each one took seconds.
  await expect.poll(() => timeOf(read)).toBeLessThan(1000);
  const { data } = await read();
  expect((data as unknown as { items: object[] }).items).toHaveLength(50);
});

it('only so many payments of one giver are waited for, which may never come', async () => {
  const statuses = [];
  for (let at = 0; at < 32; at += 1) {
    const { redpacketId } = await create({}, person(3));
    // Four digits give a different hash for each round, and none that the chain knows, so every
    // accepted payment keeps waiting. With 30 waiting, the 31st and 32nd are refused.
    const txHash = keccak256(`0x${String(at).padStart(4, '0')}`);
    statuses.push((await ask(person(3), `${redpacketId}/fund`, { txHash })).status);
  }
  expect(statuses).toEqual([...Array<number>(30).fill(200), 429, 429]);
});

it('whoever has been removed from a group brings no red packet into it', async () => {
  const { groups } = services.context.im;
  const [owner, removed] = [person(1).account.imUserId, person(0).account.imUserId];
  const { groupID } = groups.create(owner, {
    name: 'Tea',
    type: 'Private',
    memberList: [{ userID: removed }],
  });
  const quote = await create({ chatId: groupID, coverText: 'Me again' });
  groups.remove(owner, groupID, [removed]);
  // The quote was allowed while Ada was a member. Her payment arrives, but the card can't be
  // posted, so the opening is undone and the red packet fails.
  expect((await (await pay(quote)).report()).status).toBe(422);
  expect(talk(person(1), `GROUP${groupID}`).join()).not.toContain('redpacket');
  expect(talk(person(0), 'C2Cadministrator').join()).toContain('fund_failed');
});

it('what nobody takes within a day goes back, with the fees that were meant for it', async () => {
  const quote = await create({ type: 'average' });
  await (await pay(quote)).report();
  await ask(person(1), `${quote.redpacketId}/claim`, {});
  setClockAhead(DAY_MS + 1000);
  const detail = async () => (await ask(person(0), quote.redpacketId)).data;
  await expect.poll(detail).toMatchObject({ status: 'refunded' });
  // 10^16 units in three shares leave one over: the first claim took 3333333333333334, and two of
  // 3333333333333333 go back. The fee returned with them isn't part of this amount.
  expect(await detail()).toMatchObject({ claimedCount: 1, refundAmount: '0.006666666666666666' });
  expect(talk(person(0), 'C2Cadministrator').join()).toContain(
    '"refundAmount":"0.006666666666666666"',
  );
  // All others expire, too, and their money lies at the same address.
  await expect.poll(() => coins(quote.platformAddress)).toBe(0n);
  expect((await ask(person(2), `${quote.redpacketId}/claim`, {})).status).toBe(410);
  setClockAhead(0);
});

// Seven units for seven people is the tightest case, where everybody must get exactly one. The
// other two don't divide evenly, leaving 1 and 89 units to be placed.
it.each([
  [10n ** 18n, 3],
  [7n, 7],
  [123_456_789n, 100],
])('%s units in %s shares: everybody gets something, together it is all', (total, count) => {
  for (const split of [splitEvenly, splitByLuck]) {
    const shares = split(total, count);
    expect(shares.reduce((sum, share) => sum + share, 0n)).toBe(total);
    expect(shares.every((share) => share > 0n)).toBe(true);
  }
});
