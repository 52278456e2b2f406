import { AppError } from '@/foundation/errors/appError';
import {
  clearOkxLoginSession,
  consumeLateOkxLoginCallbackUrl,
  consumePendingOkxState,
  launchOkxLoginFlow,
  matchesActiveOkxLoginState,
  maybeReopenOkxLoginAfterStaleBounce,
  parseOkxLoginCallbackUrl,
  peekPendingOkxState,
} from '@/wallet/core/okxLogin';
import type { WalletAppSignInHost } from './walletSignInHost';

const REPEAT_MS = 500;
const BOUNCE_MS = { from: 600, to: 8000 };
const BACK_WITHOUT_CALLBACK_MS = 2500;
const LAST_CHANCE_MS = 1500;

/** Signing in with OKX Wallet: out to the wallet app, back by a link that is taken once. */
export function createOkxSignIn(host: WalletAppSignInHost, webBase: string) {
  let isActive = false;
  let isVerifying = false;
  let launchedAt = 0;
  let giveUpTimer: ReturnType<typeof setTimeout> | undefined;
  let checkTimer: ReturnType<typeof setTimeout> | undefined;
  const handledStates = new Set<string>();
  const handledLinks = new Set<string>();

  const stopTimers = () => {
    clearTimeout(giveUpTimer);
    clearTimeout(checkTimer);
  };
  const end = () => {
    stopTimers();
    isActive = false;
    isVerifying = false;
    host.setBusy(false);
    host.callPage('__vornaOnOkxLoginEnd');
  };
  const launch = async () => {
    handledStates.clear();
    handledLinks.clear();
    launchedAt = Date.now();
    await launchOkxLoginFlow(webBase);
    isActive = true;
    launchedAt = Date.now();
  };

  async function start() {
    if (host.isBusy() || isVerifying) return;
    if (isActive && Date.now() - launchedAt < REPEAT_MS) return;
    host.setBusy(true);
    try {
      if (isActive && (await maybeReopenOkxLoginAfterStaleBounce())) {
        launchedAt = Date.now();
      } else {
        stopTimers();
        await launch();
      }
    } catch (error) {
      console.warn('[Login] OKX launch failed:', error);
      host.showError('okx', error);
      end();
      await clearOkxLoginSession();
    } finally {
      // Only the launch blocks the page; the user may choose another way while OKX is open.
      host.setBusy(false);
    }
  }

  async function handleCallback(url: string) {
    const callback = parseOkxLoginCallbackUrl(url);
    const state = callback?.state?.trim();
    if (!callback || !state || !matchesActiveOkxLoginState(state)) return;
    if (!(await peekPendingOkxState(state))) return;
    const link = url.trim().toLowerCase();
    if (handledLinks.has(link)) return;
    handledLinks.add(link);
    if (handledStates.has(state)) return end();
    handledStates.add(state);
    stopTimers();
    isActive = false;
    if ('error' in callback) {
      end();
      await clearOkxLoginSession();
      host.showError('okx', callback.error);
      return;
    }
    if (isVerifying) return;
    isVerifying = true;
    host.setBusy(true);
    try {
      if (!(await consumePendingOkxState(state))) {
        throw new AppError('expired', 'loginError.okxExpired');
      }
      await host.signIn(callback, 'okx');
      await clearOkxLoginSession();
    } catch (error) {
      console.warn('[Login] OKX deep link login failed:', error);
      host.showError('okx', error);
      end();
    } finally {
      isVerifying = false;
      isActive = false;
      host.setBusy(false);
    }
  }

  /** The user is back: a link may be on its way, else the page must become usable again. */
  async function onForeground(): Promise<void> {
    if (!isActive) return;
    clearTimeout(checkTimer);
    const away = Date.now() - launchedAt;
    if (away >= BOUNCE_MS.from && away <= BOUNCE_MS.to) {
      if (await maybeReopenOkxLoginAfterStaleBounce()) {
        launchedAt = Date.now();
        return;
      }
    }
    if (away < BACK_WITHOUT_CALLBACK_MS) {
      checkTimer = setTimeout(() => void onForeground(), BACK_WITHOUT_CALLBACK_MS - away);
      return;
    }
    const late = isVerifying ? undefined : await consumeLateOkxLoginCallbackUrl();
    if (late) await handleCallback(late);
    clearTimeout(giveUpTimer);
    giveUpTimer = setTimeout(() => {
      if (isActive && !isVerifying) end();
    }, LAST_CHANCE_MS);
  }

  return {
    start,
    handleCallback,
    onForeground,
    onBackground: stopTimers,
    /** After a sign-out nothing of an earlier attempt may hold the page. */
    reset() {
      stopTimers();
      isActive = false;
      isVerifying = false;
    },
    dispose: stopTimers,
  };
}
