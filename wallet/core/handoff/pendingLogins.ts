import * as z from 'zod/mini';
import { count, id } from '@/foundation/schemas/schemas';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { HANDOFF_LIFETIME_MS } from './handoff';
import type { WalletApp } from './walletCallbackUrls';

const form = recordBy(z.object({ state: id, createdAt: count }));

/** Sign-ins that outlive the app while the user is in a wallet app, so that a late answer is known again. */
export const pendingLogins = {
  okx: deviceRecord('vorna_okx_login_pending', form),
  tp: deviceRecord('vorna_browser_wallet_login_pending', form),
};

/** True once for the sign-in that has this state, if it isn't too old. */
export async function consumePendingLogin(app: WalletApp, state: string): Promise<boolean> {
  let isKnown = false;
  await pendingLogins[app].update((known) => {
    if (known?.state !== state) return known;
    isKnown = Date.now() - known.createdAt <= HANDOFF_LIFETIME_MS;
    return undefined;
  });
  return isKnown;
}
