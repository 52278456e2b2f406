import { expect, it } from 'vitest';
import { keyValue } from '@/platform/storage/keyValue';
import { formatReportedAt, getReportedAt, guardReport, markReported } from './reportedTargets';

it('remembers for each person what they have reported', async () => {
  await markReported('post', '7', 'a:b');
  expect(await guardReport('post', '7', 'a:b')).toBe(false);
  expect(await guardReport('user', '7', 'a:b')).toBe(true);
  expect(await guardReport('post', '7', 'other')).toBe(true);
  const stored = JSON.parse((await keyValue.getItem('vorna:reported-targets:v1:a%3Ab')) ?? '');
  expect(stored).toEqual({ 'post:7': await getReportedAt('post', '7', 'a:b') });
});

it('writes a time short, of any year, and nothing for what is none', () => {
  expect(formatReportedAt(new Date(2019, 9, 7, 0, 5).toISOString())).toBe('10-07 00:05');
  expect(formatReportedAt('soon')).toBe('');
});
