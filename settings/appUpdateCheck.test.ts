import { beforeEach, expect, it, vi } from 'vitest';
import { checkAppUpdate } from '@/foundation/api/appVersion';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { runAutoUpdateCheck } from './appUpdateCheck';

vi.mock('@/foundation/api/appVersion');
vi.mock('@/foundation/ui/alerts/alerts');

const check = vi.mocked(checkAppUpdate);
const DAY = 86_400_000;
const newer = { hasUpdate: true, version: '2.0' };

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
});

it('looks once a day for whoever opens the app more often', async () => {
  vi.useFakeTimers({ now: 10 * DAY, toFake: ['Date'] });
  check.mockResolvedValue({ hasUpdate: false, forceUpdate: false });
  await runAutoUpdateCheck();
  for (let hour = 1; hour <= 24; hour += 1) {
    vi.setSystemTime(10 * DAY + (hour * DAY) / 24);
    await runAutoUpdateCheck();
  }
  vi.useRealTimers();
  expect(check).toHaveBeenCalledTimes(2);
});

it.each([
  ['no answer', () => check.mockRejectedValueOnce(new Error('offline')), 2],
  ['an answer', () => check.mockResolvedValueOnce({ hasUpdate: false, forceUpdate: false }), 1],
  ['a choice', () => check.mockResolvedValueOnce({ ...newer, forceUpdate: false }), 1],
  ['an order to update', () => check.mockResolvedValueOnce({ ...newer, forceUpdate: true }), 2],
])('after %s the next start looks again or waits for a day', async (_name, first, looks) => {
  first();
  await runAutoUpdateCheck();
  check.mockResolvedValue({ hasUpdate: false, forceUpdate: false });
  await runAutoUpdateCheck();
  expect(check).toHaveBeenCalledTimes(looks);
});

it('leaves no way around an update that must be', async () => {
  check.mockResolvedValue({ ...newer, forceUpdate: true });
  await runAutoUpdateCheck();
  expect(vi.mocked(showThemedAlert).mock.calls[0]?.[0]).toMatchObject({
    title: 'New version available: V2.0',
    cancelable: false,
    buttons: [{ text: 'Update now' }],
  });
});
