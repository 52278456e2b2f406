import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { batchLookups } from './batchLookups';
import { latestOnly } from './latestOnly';
import { serialQueue } from './serialQueue';
import { singleFlight } from './singleFlight';
import { createStore } from './store';
import { TimeoutError, delay, withTimeout } from './withTimeout';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('store', () => {
  it('tells every listener once per change, and none that has left meanwhile', () => {
    const store = createStore(1);
    const seen: string[] = [];
    const leaveB = { run: () => {} };
    store.subscribe(() => {
      seen.push(`a${store.get()}`);
      leaveB.run();
    });
    leaveB.run = store.subscribe(() => seen.push(`b${store.get()}`));
    store.set(1);
    store.set((value) => value + 1);
    expect(seen).toEqual(['a2']);
  });
});

describe('single flight', () => {
  it('shares a running operation by key and starts anew after its end, failed or not', async () => {
    let calls = 0;
    const load = singleFlight(
      async (id: string) => {
        calls += 1;
        await delay(10);
        if (id === 'bad') throw new Error('refused');
        return `${id}${calls}`;
      },
      (id) => id,
    );
    const together = Promise.all([load('a'), load('a'), load('b')]);
    const refused = Promise.allSettled([load('bad'), load('bad')]);
    await vi.advanceTimersByTimeAsync(10);
    expect(await together).toEqual(['a3', 'a3', 'b3']);
    expect((await refused).map((result) => result.status)).toEqual(['rejected', 'rejected']);
    expect(calls).toBe(3);
    const again = load('bad').catch(() => 'again');
    await vi.advanceTimersByTimeAsync(10);
    expect([await again, calls]).toEqual(['again', 4]);
  });
});

describe('gathered', () => {
  it('asks once for what is wanted at the same moment, and anew when that is full or over', async () => {
    const asked: string[][] = [];
    const find = batchLookups(
      async (keys) => {
        asked.push(keys);
        return new Map(keys.filter((key) => key !== 'x').map((key) => [key, `${key}!`]));
      },
      { milliseconds: 10, most: 2 },
    );
    const found = Promise.all(['a', 'a', 'x', 'b'].map(find));
    await vi.advanceTimersByTimeAsync(10);
    const later = find('a');
    await vi.advanceTimersByTimeAsync(10);
    expect(await found).toEqual(['a!', 'a!', undefined, 'b!']);
    expect(await later).toBe('a!');
    expect(asked).toEqual([['a', 'x'], ['b'], ['a']]);
  });
});

describe('latest only', () => {
  it('knows the newest operation until it is cancelled', () => {
    const latest = latestOnly();
    const first = latest.begin();
    const second = latest.begin();
    expect([first(), second()]).toEqual([false, true]);
    latest.cancel();
    expect(second()).toBe(false);
  });
});

describe('serial queue', () => {
  it('keeps the order of the calls and goes on after a failure', async () => {
    const enqueue = serialQueue();
    const order: string[] = [];
    const slow = enqueue(async () => {
      await delay(50);
      order.push('slow');
    });
    const failing = enqueue(() => Promise.reject(new Error('no'))).catch(() =>
      order.push('failed'),
    );
    const quick = enqueue(() => order.push('quick'));
    await vi.advanceTimersByTimeAsync(50);
    await Promise.all([slow, failing, quick]);
    expect(order[0]).toBe('slow');
    expect([...order].sort()).toEqual(['failed', 'quick', 'slow']);
  });
});

describe('bounded wait', () => {
  it.each([
    { takes: 5, limit: 10, outcome: 'done' },
    { takes: 20, limit: 10, outcome: 'TimeoutError' },
  ])('an operation of $takes ms within $limit ms: $outcome', async ({ takes, limit, outcome }) => {
    const result = withTimeout(
      delay(takes).then(() => 'done'),
      limit,
    ).catch((error: unknown) => (error instanceof TimeoutError ? error.name : 'other'));
    await vi.advanceTimersByTimeAsync(takes);
    expect(await result).toBe(outcome);
  });
});
