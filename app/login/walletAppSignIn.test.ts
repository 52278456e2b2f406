import { expect, it, onTestFinished, vi } from 'vitest';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { openBridgePage, openStorePage } from '@/platform/wallets/walletApps';
import { createWalletAppSignIn } from './walletAppSignIn';

vi.mock('@/platform/wallets/walletApps');
vi.mock('@/platform/config/nativeConfig', () => ({
  readNativeConfig: () => ({ WEB_LOGIN_BASE_URL: 'https://pages.example' }),
}));

it('says that a wallet can’t be opened, and lets the user choose again', async () => {
  vi.mocked(openBridgePage).mockResolvedValue(false);
  vi.mocked(openStorePage).mockResolvedValue(true);
  const [shown, callPage, setBusy] = [vi.fn(), vi.fn(), vi.fn()];
  registerThemedAlertEmitter(shown);
  onTestFinished(() => registerThemedAlertEmitter(null));
  await createWalletAppSignIn({ isBusy: () => false, setBusy, callPage }).start('tp');
  expect(shown).toHaveBeenCalledExactlyOnceWith({
    title: 'Unable to open the wallet',
    message:
      'TokenPocket was not found. Its download page is open; come back here once it is installed.',
  });
  expect([setBusy.mock.lastCall, callPage.mock.lastCall]).toEqual([[false], ['__vornaOnLoginEnd']]);
});
