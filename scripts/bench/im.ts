import { performance } from 'node:perf_hooks';
import { delay } from '@/foundation/flow/withTimeout';
import { StoreName } from '@/platform/im/constants';
import { createImWorld, type Phone } from '@/tests/contract/im/imWorld';

const CONVERSATIONS = 1000;
const HISTORY = 100_000;
const BURST = 1000;

export interface Measurement {
  what: string;
  /** Median over the runs. */
  ms: number;
}

const median = (values: number[]) =>
  values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN;

async function repeated(runs: number, run: (at: number) => Promise<number>): Promise<number> {
  const values: number[] = [];
  for (let at = 0; at < runs; at += 1) values.push(await run(at));
  return median(values);
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

/** Resolves with the store's message list as soon as it passes the test. */
const shown = (phone: Phone, test: (count: number, last: string) => boolean) =>
  new Promise<void>((resolve) => {
    const stop = phone.store.watch(StoreName.CHAT, {
      messageList(list) {
        const payload = list.at(-1)?.payload;
        if (!test(list.length, payload && 'text' in payload ? payload.text : '')) return;
        queueMicrotask(() => stop());
        resolve();
      },
    });
  });

/** The longest time during which the event thread could do nothing else. */
async function longestBlock(work: () => Promise<unknown>): Promise<number> {
  let longest = 0;
  let last = performance.now();
  let isRunning = true;
  const look = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    if (isRunning) setImmediate(look);
  };
  setImmediate(look);
  await work();
  isRunning = false;
  return longest;
}

/** The chat layer on a seeded account, against the real service in a process of its own. */
export async function measureIm(): Promise<Measurement[]> {
  const world = await createImWorld();
  try {
    const me = await world.ask('person', 'Maya');
    const talkative = await world.ask('fill', me.userId, CONVERSATIONS, HISTORY);
    const long = `C2C${talkative}`;
    const results: Measurement[] = [];
    const note = (what: string, ms: number) => void results.push({ what, ms });

    let phone = await world.phone(me);
    note(
      `list of ${CONVERSATIONS} conversations ready after login`,
      await repeated(7, async () => {
        await phone.destroy();
        return timed(async () => (phone = await world.phone(me)));
      }),
    );
    note(
      `conversation of ${HISTORY} messages open, read from the service`,
      await repeated(9, async () => {
        await phone.destroy();
        phone = await world.phone(me);
        return timed(() => phone.open(long));
      }),
    );
    note(
      'the same when it is in memory: messages shown',
      await repeated(9, async () => {
        await phone.open('');
        return timed(async () => {
          const opening = phone.open(long);
          await shown(phone, (count) => count > 0);
          void opening;
        });
      }),
    );
    note(
      'one page further back',
      await repeated(25, () => timed(() => phone.chatService.getMessageList())),
    );

    const search = (word: string) =>
      repeated(9, () =>
        timed(() => phone.chat.searchCloudMessages({ conversationID: long, keywordList: [word] })),
      );
    note('first hits of a word that stands in most of them', await search('e'));
    note('the same for one that stands nowhere', await search('ferry to Naxos'));

    const friend = await world.phone(await world.ask('credentials', talkative));
    await friend.open(`C2C${me.userId}`);
    const received = async (at: number) => {
      // Messages of people come one by one, not on the heels of each other.
      await delay(60);
      return timed(async () => {
        const arrival = shown(phone, (_, last) => last === `Ping ${at}`);
        await friend.say(`Ping ${at}`);
        await arrival;
      });
    };
    note("a message from A's send to B's store", await repeated(50, received));

    const burst = (name: string) =>
      repeated(5, () => {
        const before = phone.messages().length;
        return longestBlock(async () => {
          const all = shown(phone, (count) => count >= before + BURST);
          await world.ask('flood', talkative, me.userId, BURST);
          await all;
        });
      }).then((ms) => note(`longest block while ${BURST} messages pour ${name}`, ms));
    await burst('into an open conversation');

    const far = { conversationID: long, ID: 'none', sequence: HISTORY - 20_000 };
    note(
      'a jump 20,000 messages back',
      await timed(async () => {
        const there = shown(phone, (count) => count > 20_000);
        void phone.chatService.locate(far);
        await there;
      }),
    );
    await burst('into it with 20,000 messages loaded');
    note("A's send to B's store with 20,000 messages loaded", await repeated(50, received));
    return results;
  } finally {
    await world.end();
  }
}
