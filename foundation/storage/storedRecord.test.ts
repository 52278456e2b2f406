import { beforeEach, describe, expect, it } from 'vitest';
import { deviceRecord, versionedRecord } from './storedRecord';

const NAME = 'vorna_theme_preference';
const record = deviceRecord(
  NAME,
  versionedRecord(1, ({ mode }) => (typeof mode === 'string' ? { mode } : undefined)),
);

beforeEach(() => localStorage.clear());

describe('a stored record', () => {
  it.each([
    ['nothing stored', null, undefined],
    ['its own form', '{"v":1,"mode":"quiet"}', { mode: 'quiet' }],
    ['a newer version', '{"v":2,"mode":"quiet"}', undefined],
    ['a wrong kind', '{"v":1,"mode":7}', undefined],
    ['a torn write', '{"v":1,"mo', undefined],
  ])('%s reads as %s', async (_name, stored, expected) => {
    if (stored !== null) localStorage.setItem(NAME, stored);
    expect(await record.read()).toEqual(expected);
  });

  it('keeps the order of writes, changes and removals', async () => {
    void record.write({ mode: 'a' });
    void record.update((known) => ({ mode: `${known?.mode}b` }));
    expect(await record.read()).toEqual({ mode: 'ab' });
    void record.write({ mode: 'c' });
    void record.remove();
    expect(await record.read()).toBeUndefined();
  });
});
