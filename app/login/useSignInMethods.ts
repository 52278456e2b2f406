import { useEffect, useEffectEvent, useState } from 'react';
import {
  googleLogin,
  walletRequestNonce,
  walletVerifyLogin,
} from '@/foundation/api/account/signIn';
import { getGoogleWebClientId } from '@/foundation/config/appConfig';
import { createStore, useStore } from '@/foundation/flow/store';
import type { LoginMethod } from '@/foundation/session/session.types';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';
import { googleSignIn } from '@/platform/google/googleSignIn';
import { OTHER_DEVICE } from '@/platform/wallets/sessionWallets.types';
import { lateLoginCallback } from '@/wallet/core/handoff/walletDeepLinks';
import { BINANCE_WALLET_CONNECT_ID, connectWallet } from '@/wallet/core/walletSession';
import type { WalletChoice } from '@/wallet/screens/adding/WalletPickerSheet';
import { finishSignIn } from './enterApp';
import { resolveGoogleIdTokenFromSignIn } from './googleIdToken';
import type { PageHook } from './pageScripts';
import { presentLoginError } from './presentLoginError';
import { markSession } from './markSession';
import { createWalletAppSignIn } from './walletAppSignIn';

/** The ways to sign in that the hosted page can start, one at a time. */
export function useSignInMethods(callPage: (hook: PageHook) => void) {
  const [isPickerOpen, setPickerOpen] = useState(false);
  // Stores, since wallet apps return long after the render that sent the user there.
  const [busy] = useState(() => createStore(false));
  const isBusy = useStore(busy);
  const setBusy = busy.set;
  const [call] = useState(() => createStore(callPage));
  useEffect(() => call.set(() => callPage), [call, callPage]);

  const [walletApps] = useState(() =>
    createWalletAppSignIn({ isBusy: busy.get, setBusy, callPage: (hook) => call.get()(hook) }),
  );
  useEffect(() => {
    const takeReturned = () => {
      const returned = lateLoginCallback.get();
      if (!returned) return;
      lateLoginCallback.set(null);
      void walletApps.finish(returned.app, returned.answer);
    };
    takeReturned();
    return lateLoginCallback.subscribe(takeReturned);
  }, [walletApps]);

  useEffect(() => googleSignIn.configure(getGoogleWebClientId()), []);

  /** Runs a sign-in; another one that is started meanwhile is ignored. */
  const run = async (
    method: LoginMethod,
    hook: PageHook,
    signIn: (isWanted: () => boolean) => Promise<void>,
  ) => {
    if (busy.get()) return;
    setBusy(true);
    await signIn(markSession()).catch((error: unknown) => {
      console.warn(`[Login] ${method} sign-in failed:`, String(error));
      presentLoginError(method, error);
    });
    setBusy(false);
    callPage(hook);
  };

  const handleNativeGoogleLogin = () =>
    run('google', '__vornaOnGoogleLoginEnd', async (isWanted) => {
      googleSignIn.configure(getGoogleWebClientId());
      await googleSignIn.requireServices();
      await finishSignIn(
        await googleLogin(await resolveGoogleIdTokenFromSignIn()),
        'google',
        isWanted,
      );
    });

  const handleNativeWalletConnectLogin = (walletId?: string) =>
    run('walletconnect', '__vornaOnLoginEnd', async (isWanted) => {
      const { walletAddress, signMessage } = await connectWallet({ walletId });
      const message = await walletRequestNonce(walletAddress);
      const signature = await signMessage(message);
      const proof = { walletAddress, signature, message, bindSource: 'walletconnect' };
      await finishSignIn(await walletVerifyLogin(proof), 'walletconnect', isWanted);
    });

  const choose = useEffectEvent((choice: WalletChoice) => {
    if (choice === 'okx') void walletApps.start('okx');
    else if (choice === 'binance') void handleNativeWalletConnectLogin(BINANCE_WALLET_CONNECT_ID);
    else if (choice === 'elsewhere') void handleNativeWalletConnectLogin(OTHER_DEVICE);
    else void walletApps.start('tp');
  });
  const [chosen, setChosen] = useState<WalletChoice | null>(null);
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
    handleNativeGoogleLogin,
    handleNativeWalletConnectLogin,
    handleNativeOkxLogin: () => walletApps.start('okx'),
    showBrowserWalletPicker: () => !busy.get() && setPickerOpen(true),
    picker: {
      visible: isPickerOpen,
      busy: isBusy,
      showBinance: true,
      onSelect(choice: WalletChoice) {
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
