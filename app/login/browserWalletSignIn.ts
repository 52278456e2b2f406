import { t } from '@/foundation/i18n/texts';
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
import { loginErrorMessage } from './loginErrors';
import type { WalletAppSignInHost } from './walletSignInHost';

const LONGEST_WAIT_MS = 600_000;
const BACK_WITHOUT_CALLBACK_MS = 2500;

const ERROR_TEXTS: Record<string, string> = {
  provider_not_found: '未检测到钱包环境，请确认已安装并在钱包 App 内重试',
  expired: '登录会话已过期，请返回重新发起登录',
  invalid_callback: '登录回调无效，请重新发起登录',
  sign_failed: '登录签名失败，请重试',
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
        message: loginErrorMessage(error) || t('loginAlert.defaultMessage'),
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
        const message =
          ERROR_TEXTS[callback.error] ?? t('loginError.walletGeneric', { wallet: name });
        host.showAlert({ title: name, message });
      }
      return;
    }

    isVerifying = true;
    isPending = false;
    stopTimers();
    host.setBusy(true);
    try {
      if (!(await consumePendingBrowserWalletLogin(state))) throw new Error('expired');
      await host.signIn(callback, getBrowserWalletBindSource(record.wallet));
    } catch (error) {
      console.warn('[Login] browser wallet verify failed:', error);
      if (!host.showDenied(error)) {
        const reason = loginErrorMessage(error);
        const details = reason && reason !== 'unknown' ? `\n${reason}` : '';
        const message =
          ERROR_TEXTS[reason] ?? t('loginError.walletGeneric', { wallet: name }) + details;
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
