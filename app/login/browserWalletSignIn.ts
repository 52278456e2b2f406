import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorDetail, errorText } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import type { BrowserWallet } from '@/wallet/core/bridgeCallback';
import {
  browserWalletDisplayName,
  consumeLateBrowserWalletLoginCallbackUrl,
  consumePendingBrowserWalletLogin,
  getBrowserWalletBindSource,
  launchBrowserWalletLogin,
  parseBrowserWalletLoginCallbackUrl,
  peekPendingBrowserWalletLogin,
} from '@/wallet/core/browserWalletLogin';
import type { WalletAppSignInHost } from './walletSignInHost';

const LONGEST_WAIT_MS = 600_000;
const BACK_WITHOUT_CALLBACK_MS = 2500;

/** What the wallet's page reports. */
const REPORTED: Partial<Record<string, PlainTextKey>> = {
  provider_not_found: 'loginError.walletNotFound',
  expired: 'loginError.walletExpired',
  invalid_callback: 'loginError.walletInvalidCallback',
  sign_failed: 'loginError.walletSignFailed',
};

/** Signing in through the browser inside a wallet app, TokenPocket in this build. */
export function createBrowserWalletSignIn(host: WalletAppSignInHost) {
  let isPending = false;
  let isVerifying = false;
  let launchedAt = 0;
  let waitTimer: ReturnType<typeof setTimeout> | undefined;
  let checkTimer: ReturnType<typeof setTimeout> | undefined;
  const handledStates = new Set<string>();

  const stopTimers = () => {
    clearTimeout(waitTimer);
    clearTimeout(checkTimer);
  };
  const end = () => {
    stopTimers();
    isPending = false;
    host.setBusy(false);
    host.callPage('__vornaOnLoginEnd');
  };

  async function start(wallet: BrowserWallet) {
    if (host.isBusy() || isVerifying || isPending) return;
    handledStates.clear();
    isPending = true;
    launchedAt = Date.now();
    host.setBusy(true);
    waitTimer = setTimeout(end, LONGEST_WAIT_MS);
    try {
      await launchBrowserWalletLogin(wallet);
    } catch (error) {
      console.warn('[Login] browser wallet launch failed:', error);
      end();
      host.showAlert({
        title: t('loginAlert.walletUnavailableTitle'),
        message: errorText(error, 'loginAlert.defaultMessage'),
      });
    }
  }

  async function handleCallback(url: string) {
    const callback = parseBrowserWalletLoginCallbackUrl(url);
    const state = callback?.state?.trim();
    if (!callback || !state || handledStates.has(state)) return;
    const record = await peekPendingBrowserWalletLogin(state);
    if (!record || (callback.wallet && callback.wallet !== record.wallet)) return;
    // The same link may have come by another road while the record was read.
    if (handledStates.has(state) || isVerifying) return;
    handledStates.add(state);

    const name = browserWalletDisplayName(record.wallet);
    if ('error' in callback) {
      await consumePendingBrowserWalletLogin(state);
      end();
      if (callback.error !== 'cancelled') {
        const known = REPORTED[callback.error];
        const message = known ? t(known) : t('loginError.walletGeneric', { wallet: name });
        host.showAlert({ title: name, message });
      }
      return;
    }

    isVerifying = true;
    isPending = false;
    stopTimers();
    host.setBusy(true);
    try {
      if (!(await consumePendingBrowserWalletLogin(state)))
        throw new AppError('expired', 'loginError.walletExpired');
      await host.signIn(callback, getBrowserWalletBindSource(record.wallet));
    } catch (error) {
      console.warn('[Login] browser wallet verify failed:', error);
      if (!host.showDenied(error)) {
        const details = errorDetail(error);
        const failed = t('loginError.walletGeneric', { wallet: name });
        const isExpired = errorReason(error) === 'expired';
        const message = [!isExpired && failed, details].filter(Boolean).join('\n');
        host.showAlert({ title: name, message });
      }
    } finally {
      isVerifying = false;
      end();
    }
  }

  /** Whoever comes back early is asked again when the wallet had its time to answer. */
  async function onForeground(): Promise<void> {
    if (!isPending || isVerifying) return;
    clearTimeout(checkTimer);
    const away = Date.now() - launchedAt;
    if (away < BACK_WITHOUT_CALLBACK_MS) {
      checkTimer = setTimeout(() => void onForeground(), BACK_WITHOUT_CALLBACK_MS - away);
      return;
    }
    const late = await consumeLateBrowserWalletLoginCallbackUrl();
    if (late) await handleCallback(late);
    else if (isPending && !isVerifying) end();
  }

  return {
    start,
    handleCallback,
    onForeground,
    onBackground: () => clearTimeout(checkTimer),
    dispose: stopTimers,
  };
}
