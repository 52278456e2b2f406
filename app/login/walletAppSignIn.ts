import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorDetail, errorText } from '@/foundation/errors/errorText';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { walletVerifyLogin } from '@/foundation/api/account/signIn';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { handOffToWallet } from '@/wallet/core/handoff/handoffs';
import type { AddressProof, WalletApp } from '@/wallet/core/handoff/walletCallbackUrls';
import type { LoginAnswer } from '@/wallet/core/handoff/walletDeepLinks';
import { loginBridgeUrl, WALLET_APPS } from '@/wallet/core/handoff/walletApps';
import { isWalletUserRejected } from '@/wallet/core/walletError';
import { finishSignIn } from './enterApp';
import { presentLoginError, showDenied } from './presentLoginError';
import type { PageHook } from './pageScripts';
import { markSession } from './markSession';

/** The parts of the sign-in page that a sign-in with a wallet app uses. */
export interface SignInHost {
  isBusy(): boolean;
  setBusy(busy: boolean): void;
  callPage(hook: PageHook): void;
}

const HOOKS = { okx: '__vornaOnOkxLoginEnd', tp: '__vornaOnLoginEnd' } as const;

/** The error codes of the wallet's page. */
const REPORTED: Partial<Record<string, PlainTextKey>> = {
  provider_not_found: 'loginError.walletNotFound',
  expired: 'loginError.walletExpired',
  invalid_callback: 'loginError.walletInvalidCallback',
  sign_failed: 'loginError.walletSignFailed',
};

function present(app: WalletApp, error: unknown) {
  const reason = errorReason(error) ?? '';
  // Users who cancel or come back early see no error, and can try again.
  if (isWalletUserRejected(error) || reason === 'cancelled' || reason === 'noAnswer') return;
  console.warn(`[Login] ${app} sign-in failed:`, String(error));
  if (app === 'okx') return presentLoginError('okx', error);
  if (showDenied(error)) return;
  if (reason === 'appNotFound' || reason === 'appNotOpened') {
    const message = errorText(error, 'loginAlert.defaultMessage');
    return showThemedAlert({ title: t('loginAlert.walletUnavailableTitle'), message });
  }
  const { name } = WALLET_APPS[app];
  const known = REPORTED[reason];
  const failed = t('loginError.walletGeneric', { wallet: name });
  const message = known ? t(known) : [failed, errorDetail(error)].filter(Boolean).join('\n');
  showThemedAlert({ title: name, message });
}

async function prove(
  app: WalletApp,
  { walletAddress, signature, message }: AddressProof,
  isWanted: () => boolean,
) {
  const method = app === 'okx' ? 'okx' : 'tokenpocket';
  const source = app === 'okx' ? {} : { bindSource: method };
  const response = await walletVerifyLogin({ walletAddress, signature, message, ...source });
  await finishSignIn(response, method, isWanted);
}

/** Signing in with a wallet app: out to its page, back with a signature that the server checks. */
export function createWalletAppSignIn(host: SignInHost) {
  const newest = latestOnly();

  async function run(app: WalletApp, signIn: (isWanted: () => boolean) => Promise<void>) {
    const isNewest = newest.begin();
    host.setBusy(true);
    await signIn(markSession()).catch((error: unknown) => isNewest() && present(app, error));
    if (!isNewest()) return;
    host.setBusy(false);
    host.callPage(HOOKS[app]);
  }

  return {
    start(app: WalletApp): Promise<void> {
      if (host.isBusy()) return Promise.resolve();
      return run(app, async (isWanted) => {
        const answer = await handOffToWallet({
          app,
          kind: 'login',
          page: loginBridgeUrl(app),
          // The user may choose another way to sign in while the wallet is open.
          onOpened: () => host.setBusy(false),
        });
        if (answer.type !== 'proved') return;
        host.setBusy(true);
        await prove(app, answer, isWanted);
      });
    },
    /** Finishes a sign-in whose answer came late, such as after the app was restarted. */
    async finish(app: WalletApp, answer: LoginAnswer): Promise<void> {
      // Nothing waits for it any more, so it ends nothing.
      if (answer.type === 'refused') return present(app, new AppError(answer.code));
      return run(app, (isWanted) => prove(app, answer, isWanted));
    },
  };
}
