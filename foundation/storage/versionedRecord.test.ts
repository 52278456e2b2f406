import { beforeEach, describe, expect, it } from 'vitest';
import { versionedRecord } from './versionedRecord';

const record = () =>
  versionedRecord(
    'vorna_sample_v1',
    1,
    () => ({ mode: 'default' }),
    ({ mode }) => (typeof mode === 'string' ? { mode } : undefined),
  );

beforeEach(() => localStorage.clear());

describe('versioned record', () => {
  it.each([
    ['nothing stored', null, 'default'],
    ['its own form', '{"v":1,"mode":"quiet"}', 'quiet'],
    ['a newer version', '{"v":2,"mode":"quiet"}', 'default'],
    ['a wrong kind', '{"v":1,"mode":7}', 'default'],
    ['a torn write', '{"v":1,"mo', 'default'],
  ])('%s reads as %s', async (_name, stored, mode) => {
    if (stored !== null) localStorage.setItem('vorna_sample_v1', stored);
    expect(await record().read()).toEqual({ mode });
  });

  it('keeps the order of writes and removals', async () => {
    const sample = record();
    void sample.write({ mode: 'quiet' });
    void sample.remove();
    expect(await sample.read()).toEqual({ mode: 'default' });
  });
});
