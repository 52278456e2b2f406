import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { accountRecord, jsonRecord } from '@/foundation/storage/storedRecord';
import { storedQueryPersister, type KeptAnswer } from './lastKnown';

const recordOf = accountRecord<KeptAnswer<string>>(
  'vorna_wallet_token_rows',
  jsonRecord(({ of, data }) => ({ of: String(of), data: String(data) })),
);

const saying = (answer: string) => async () => answer;

/** A start of the app: what a page shows, one after another, when the server says `answer`. */
async function shownAfterStart(wallet: string, answer: string) {
  const shown: string[] = [];
  const query = new QueryObserver(new QueryClient(), {
    queryKey: ['rows', wallet],
    queryFn: saying(answer),
    persister: storedQueryPersister(() => recordOf('maya')),
    staleTime: 60_000,
  });
  const stop = query.subscribe(({ data }) => {
    if (data !== undefined && data !== shown.at(-1)) shown.push(data);
  });
  await expect.poll(() => shown.at(-1)).toBe(answer);
  await recordOf('maya').read();
  stop();
  return shown;
}

it('shows the last answer at once and the new one behind it, each for its own question', async () => {
  expect(await shownAfterStart('one', 'old')).toEqual(['old']);
  expect(await shownAfterStart('one', 'new')).toEqual(['old', 'new']);
  expect(await shownAfterStart('other', 'theirs')).toEqual(['theirs']);
});

it('keeps nothing that arrives after the end of a session', async () => {
  const client = new QueryClient();
  let answer: (text: string) => void = () => undefined;
  const asked = client.fetchQuery({
    queryKey: ['rows'],
    queryFn: () => new Promise<string>((resolve) => (answer = resolve)),
    persister: storedQueryPersister(() => recordOf('leo')),
  });
  await recordOf('leo').read();
  client.clear();
  answer('late');
  await expect(asked).rejects.toThrow();
  expect(await recordOf('leo').read()).toBeUndefined();
});
