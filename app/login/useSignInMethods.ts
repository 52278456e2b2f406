import { useEffect, useEffectEvent, useState } from 'react';
import { isAccountStatusDeniedError, readAccountAppealToken } from '@/foundation/api/refusals';
import { googleLogin, walletRequestNonce, walletVerifyLogin } from '@/foundation/api/userCentre';
import {
  DEVELOPMENT_WEB_HOST,
  getGoogleWebClientId,
  getWebLoginBaseUrl,
} from '@/foundation/config/appConfig';
import { createStore, useStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { showAccountStatusDeniedAlert } from '@/foundation/session/accountDenied';
import type { LoginMethod } from '@/foundation/session/session.types';
import { showThemedAlert } from '@/foundation/ui/alerts';
import { runAfterInteractions } from '@/foundation/ui/runAfterInteractions';
import { onForegroundChange } from '@/platform/device/appState';
import { googleSignIn } from '@/platform/google/googleSignIn';
import {
  consumeLateBrowserWalletLoginCallbackUrl,
  subscribeBrowserWalletLoginDeepLink,
} from '@/wallet/core/browserWalletLogin';
import { consumeLateOkxLoginCallbackUrl, subscribeOkxLoginDeepLink } from '@/wallet/core/okxLogin';
import { BINANCE_WALLET_CONNECT_ID, connectWalletConnect } from '@/wallet/core/walletConnect';
import type { WalletPickerChoice } from '@/wallet/screens/WalletBrandIcon';
import { createBrowserWalletSignIn } from './browserWalletSignIn';
import { finishSignIn } from './enterApp';
import { resolveGoogleIdTokenFromSignIn } from './googleIdToken';
import { loginErrorAlert, type LoginErrorText } from './loginErrors';
import { createOkxSignIn } from './okxSignIn';
import type { PageHook } from './pageScripts';
import type { WalletAppSignInHost } from './walletSignInHost';

const BUILD = {
  packageName: process.env.EXPO_PUBLIC_ANDROID_APPLICATION_ID || 'app.vorna',
  sha1: process.env.EXPO_PUBLIC_ANDROID_CERTIFICATE_SHA1 || '—',
};

function worded(text: LoginErrorText): string {
  if ('plain' in text) return text.plain;
  switch (text.key) {
    case 'loginError.errorDetails':
    case 'loginError.serverReturned':
      return t(text.key, { message: text.message });
    case 'loginError.codeSuffix':
      return t(text.key, { code: text.code });
    case 'loginError.googleDeveloper':
      return t(text.key, BUILD);
    case 'loginError.googleServerUnreachable':
      return t(text.key, { host: DEVELOPMENT_WEB_HOST });
    default:
      return t(text.key);
  }
}

/** The alert for an account that the server refuses; false for every other failure. */
export function showDenied(error: unknown): boolean {
  if (!isAccountStatusDeniedError(error)) return false;
  showAccountStatusDeniedAlert({ appealToken: readAccountAppealToken(error) });
  return true;
}

export function presentLoginError(method: LoginMethod, error: unknown): void {
  if (showDenied(error)) return;
  const alert = loginErrorAlert(method, error);
  if (alert) showThemedAlert({ title: alert.title, message: alert.text.map(worded).join('') });
}

/** Every way in that the hosted page asks the app for. One at a time. */
export function useSignInMethods(callPage: (hook: PageHook) => void, fromLogout: boolean) {
  const [isPickerOpen, setPickerOpen] = useState(false);
  // Stores, since wallet apps return long after the render that sent the user there.
  const [busy] = useState(() => createStore(false));
  const isBusy = useStore(busy);
  const setBusy = busy.set;
  const [call] = useState(() => createStore(callPage));
  useEffect(() => call.set(() => callPage), [call, callPage]);

  const [walletApps] = useState(() => {
    const host: WalletAppSignInHost = {
      isBusy: busy.get,
      setBusy,
      callPage: (hook) => call.get()(hook),
      showError: presentLoginError,
      showAlert: showThemedAlert,
      showDenied,
      async signIn(signed, method) {
        const source = method === 'okx' ? {} : { bindSource: method };
        const { walletAddress, signature, message } = signed;
        const response = await walletVerifyLogin({ walletAddress, signature, message, ...source });
        await finishSignIn(response, method, 'wallet');
      },
    };
    return {
      okx: createOkxSignIn(host, getWebLoginBaseUrl()),
      browser: createBrowserWalletSignIn(host),
    };
  });

  useEffect(() => {
    const { okx, browser } = walletApps;
    if (fromLogout) okx.reset();
    const handleLate = async () => {
      const okxLink = await consumeLateOkxLoginCallbackUrl();
      if (okxLink) await okx.handleCallback(okxLink);
      const browserLink = await consumeLateBrowserWalletLoginCallbackUrl();
      if (browserLink) await browser.handleCallback(browserLink);
    };
    const ends = [
      subscribeOkxLoginDeepLink((url) => void okx.handleCallback(url)),
      subscribeBrowserWalletLoginDeepLink((url) => void browser.handleCallback(url)),
      onForegroundChange((inForeground) => {
        for (const wallet of [okx, browser]) {
          if (inForeground) void wallet.onForeground();
          else wallet.onBackground();
        }
      }),
      okx.dispose,
      browser.dispose,
    ];
    void handleLate();
    return () => ends.forEach((end) => end());
  }, [walletApps, fromLogout]);

  useEffect(() => googleSignIn.configure(getGoogleWebClientId()), []);

  /** Runs one sign-in; a second one that comes meanwhile is dropped. */
  const run = async (method: LoginMethod, hook: PageHook, signIn: () => Promise<void>) => {
    if (busy.get()) return;
    setBusy(true);
    await signIn().catch((error: unknown) => {
      console.warn(`[Login] ${method} sign-in failed:`, String(error));
      presentLoginError(method, error);
    });
    setBusy(false);
    callPage(hook);
  };

  const withGoogle = () =>
    run('google', '__vornaOnGoogleLoginEnd', async () => {
      googleSignIn.configure(getGoogleWebClientId());
      await googleSignIn.requireServices();
      await finishSignIn(
        await googleLogin(await resolveGoogleIdTokenFromSignIn()),
        'google',
        'google',
      );
    });

  const withWalletConnect = (walletId?: string) =>
    run('walletconnect', '__vornaOnLoginEnd', async () => {
      const { walletAddress, signMessage } = await connectWalletConnect(walletId);
      const message = await walletRequestNonce(walletAddress);
      const signature = await signMessage(message);
      const proof = { walletAddress, signature, message, bindSource: 'walletconnect' };
      await finishSignIn(await walletVerifyLogin(proof), 'walletconnect', 'wallet');
    });

  const choose = useEffectEvent((choice: WalletPickerChoice) => {
    if (choice === 'okx') void walletApps.okx.start();
    else if (choice === 'binance') void withWalletConnect(BINANCE_WALLET_CONNECT_ID);
    else void walletApps.browser.start('tp');
  });
  const [chosen, setChosen] = useState<WalletPickerChoice | null>(null);
  // The sheet closes first: a wallet app opened from a closing dialog would be covered by it.
  useEffect(() => {
    if (!chosen) return undefined;
    const wait = runAfterInteractions(() => {
      setChosen(null);
      choose(chosen);
    });
    return () => wait.cancel();
  }, [chosen]);

  return {
    isBusy,
    setBusy,
    withGoogle,
    withWalletConnect,
    withOkx: () => walletApps.okx.start(),
    handleOkxCallback: (url: string) => walletApps.okx.handleCallback(url),
    openPicker: () => !busy.get() && setPickerOpen(true),
    picker: {
      visible: isPickerOpen,
      busy: isBusy,
      showBinance: true,
      onSelect(choice: WalletPickerChoice) {
        setPickerOpen(false);
        setChosen(choice);
      },
      onCancel() {
        setPickerOpen(false);
        callPage('__vornaOnLoginEnd');
      },
    },
  };
}
