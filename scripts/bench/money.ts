import type { Page } from 'playwright-core';
import { parseEther } from 'viem';
import { NATIVE } from '@/local/chain/chainIndex';
import { faucet } from '@/local/chain/localChain';
import { createPayer } from '@/local/chain/payer';
import { createRedpackets } from '@/local/redpacket/redpackets';
import { buildBrowserApp } from '@/scripts/lib/build.mjs';
import { approve, button, goBack, openChat, sees, signIn } from '@/tests/journeys/steps';
import { World } from '@/tests/journeys/phones';
import { redrawnRows, untilShown } from './app';
import type { Measurement } from './im';
import { KEEPS_NAMES, median, openSession, Scrolls } from './list';

const CARDS = 200;
const RUNS = 5;
const HARBOR = 31337;
const [GENEROUS, TALKATIVE] = ['Generous Friend', 'Talkative Friend'];

/** From the wallet's last "Approve" to the card in the chat. */
async function untilTransferred(phone: Page, amount: string): Promise<number> {
  await button(phone, 'More').click();
  await button(phone, 'Transfer').click();
  await button(phone, /^VTC\s*Harbor/).click();
  await phone.getByRole('textbox', { name: 'Transfer amount' }).fill(amount);
  await sees(phone, /Estimated fee: 0\.\d{6}/);
  const opened = phone.context().waitForEvent('page');
  await phone.getByRole('dialog').getByRole('button', { name: 'Transfer' }).click();
  const wallet = await opened;
  await approve(wallet);
  await wallet.getByText('Approve').waitFor();
  const started = Date.now();
  await approve(wallet);
  await sees(phone, `${amount} VTC`);
  return Date.now() - started;
}

/** Measures red packets and transfers in chats, with the time for the network listed apart. */
export async function measureMoney(): Promise<Measurement[]> {
  await buildBrowserApp();
  const world = await World.start();
  try {
    const { context } = world.services;
    const { accounts, im, store, chains } = context;
    const maya = accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
    const harbor = (await chains.open()).get(HARBOR);
    if (!harbor) throw new Error('There is no Harbor');
    const redpackets = createRedpackets(context);
    const payer = createPayer(store, harbor, faucet);
    const pot = redpackets.addressFor(NATIVE) as `0x${string}`;
    const pay = async (reference: string, amount: bigint) => {
      await payer.pay({ reference, to: pot, amount });
      await harbor.settled();
    };
    const [generous, talkative] = [GENEROUS, TALKATIVE].map((name) => accounts.create({ name }));
    if (!generous || !talkative) throw new Error('Nobody is there');
    for (const { imUserId } of [generous, talkative]) {
      im.people.requestFriend(maya, imUserId);
      im.people.requestFriend(imUserId, maya);
    }
    await pay('bench', parseEther('10'));
    const amountAt = (at: number) => `0.0${100 + at}`;
    const given = Array.from({ length: CARDS }, (_, at) => {
      const coverText = `Gift ${at}.`;
      const { id, total, symbol } = redpackets.create(generous, {
        payer: NATIVE,
        chain: HARBOR,
        token: NATIVE,
        symbol: 'HBR',
        decimals: 18,
        type: 'average',
        count: 1,
        chatType: 'c2c',
        chatId: maya,
        coverText,
        target: null,
        targetNickname: null,
        amount: amountAt(at),
      });
      store.run("UPDATE redpackets SET status = 'funded' WHERE id = ?", id);
      store.run('INSERT INTO redpacket_shares (packet, place, amount) VALUES (?, 0, ?)', id, total);
      const card = { elemType: 'redpacket', redpacketId: id, coverText, symbol, status: 'funded' };
      im.sendCustom({ user: maya }, card, { from: generous.imUserId, ID: id });
      im.sendText(talkative.imUserId, maya, `As high as\na card of\na red packet ${at}.`);
      return id;
    });

    const phone = await world.phone('maya');
    await signIn(phone, 'Maya');
    await phone.evaluate(KEEPS_NAMES);
    const session = await openSession(phone);
    await openChat(phone, GENEROUS);
    const claims: { whole: number; call: number; chain: number }[] = [];
    for (let at = CARDS - 1; at >= CARDS - RUNS; at -= 1) {
      await button(phone, new RegExp(`Gift ${at}\\.`)).click();
      const open = phone.getByRole('button', { name: 'Open', exact: true, disabled: false });
      await open.waitFor();
      await phone.waitForTimeout(500);
      const whole = await untilShown(phone, amountAt(at), () => open.click());
      const call = await phone.evaluate(() => {
        const calls = performance.getEntriesByType('resource');
        return calls.findLast(({ name }) => name.endsWith('/claim'))?.duration ?? NaN;
      });
      const started = Date.now();
      await pay(`bench ${at}`, 1n);
      claims.push({ whole, call, chain: Date.now() - started });
      await sees(phone, 'Credited to wallet');
      await goBack(phone);
    }
    await phone.waitForTimeout(1000);
    const [ended = ''] = given.slice(-RUNS - 2);
    const rows = await redrawnRows(phone, () => {
      store.run("UPDATE redpackets SET status = 'completed' WHERE id = ?", ended);
      const tip = { elemType: 'redpacket_tip', tipType: 'completed', redpacketId: ended };
      im.sendCustom({ user: maya }, tip, { from: generous.imUserId });
    });
    await goBack(phone);

    const [cards, words] = [new Scrolls(phone, session), new Scrolls(phone, session)];
    for (let run = 0; run < RUNS; run += 1) {
      for (const [name, scrolls] of [
        [GENEROUS, cards],
        [TALKATIVE, words],
      ] as const) {
        await openChat(phone, name);
        await phone.waitForTimeout(1000);
        await scrolls.run();
        await goBack(phone);
      }
    }

    await openChat(phone, 'Leo Tanaka');
    const transfers: number[] = [];
    for (let run = 0; run < RUNS; run += 1) {
      transfers.push(await untilTransferred(phone, `1.${run + 1}`));
    }
    const claimed = (part: keyof (typeof claims)[0]) => median(claims.map((one) => one[part]));
    return [
      { what: 'from the tap on Open to the amount', ms: claimed('whole') },
      { what: 'of it, until the service has answered', ms: claimed('call') },
      { what: 'a payment on the chain alone', ms: claimed('chain') },
      { what: 'from the wallet’s approval of a transfer to its card', ms: median(transfers) },
      {
        what: 'rows drawn again when one red packet ends: its card, and its chat in the list (a count)',
        ms: rows,
      },
      { what: `script while ${CARDS} red packets scroll`, ms: cards.script() },
      { what: 'the same, words', ms: words.script() },
    ];
  } finally {
    await world.stop();
  }
}
