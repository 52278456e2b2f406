import { expect, it, vi } from 'vitest';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { openFile } from '@/platform/files/openFile';
import { openDownloadedChatFile } from './openChatFile';

const saveToDownloads = vi.hoisted(() => vi.fn(() => Promise.resolve('saved')));
vi.mock('@/platform/files/openFile', () => ({ openFile: vi.fn() }));
vi.mock('@/platform/files/saveToDownloads', () => ({ saveToDownloads }));

it('a phone without an app for a file offers to save it, unless it is gone', async () => {
  const alerts = vi.fn<Parameters<typeof registerThemedAlertEmitter>[0] & object>();
  registerThemedAlertEmitter(alerts);
  vi.mocked(openFile).mockRejectedValueOnce(new Error('No Activity found to handle Intent'));
  await openDownloadedChatFile('plans.zip', 'file:///plans');
  const [offer] = alerts.mock.lastCall ?? [];
  expect(offer).toMatchObject({ title: 'plans.zip', message: 'Failed to open file' });
  void offer?.buttons?.at(-1)?.onPress?.();
  expect(saveToDownloads).toHaveBeenCalledExactlyOnceWith('file:///plans', 'plans.zip');

  vi.mocked(openFile).mockResolvedValueOnce('missing');
  await openDownloadedChatFile('plans.zip', 'file:///plans');
  expect(alerts).toHaveBeenLastCalledWith({ message: 'File not found' });
  registerThemedAlertEmitter(null);
});
