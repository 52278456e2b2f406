import { expect, it, vi } from 'vitest';
import { writeClipboard } from '@/platform/device/clipboard';
import { copyText } from './copyText';

vi.mock('@/platform/device/clipboard', () => ({ writeClipboard: vi.fn(async () => {}) }));

it.each([
  [' VN-1042 ', 'VN-1042'],
  [' - ', undefined],
  ['—', undefined],
  [undefined, undefined],
])('%j puts %j on the clipboard', (text, copied) => {
  vi.mocked(writeClipboard).mockClear();
  expect(copyText(text, 'Copied')).toBe(copied !== undefined);
  expect(vi.mocked(writeClipboard).mock.calls).toEqual(copied ? [[copied]] : []);
});
