import { getUserCenterAppName } from '@/foundation/config/appConfig';
import { isHex, type Hex } from '@/platform/wallets/evm';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { buildWalletAddressMismatchError } from '@/wallet/core/addressMismatch';
import { toBase64 } from '@/wallet/core/handoff/bridgePages';
import { cancelHandoffs, handOffToWallet } from '@/wallet/core/handoff/handoffs';
import type { WalletApp } from '@/wallet/core/handoff/walletCallbackUrls';
import { walletBridgeUrl } from '@/wallet/core/handoff/walletApps';
import { WalletError } from '@/wallet/core/walletError';
import { cancelWalletConnection } from '@/wallet/core/walletSession';
import { findImportedPrivateKey, signTransactionWithImportedWallet } from './importedWallet';
import { forgetOkxConnectedAddress, getOkxConnectedAddress } from './okxAddress';
import {
  throwIfCancelled,
  sendWithWalletSession,
  stopAskingElsewhere,
} from './sendWithWalletSession';
import { chooseSigningChannel, isOkxWallet, type SigningChannel } from './signingChannel';
import { preferOkxSigning, readSigningPreferences } from './signingPreferences';
import type { SignTransactionContext, SignTransactionResult } from './signing.types';
import { verifySignedTransaction, buildSignTxParams } from './transactionChecks';

const signBridgeUrl = (app: WalletApp, rawTx: Hex, from: string) => {
  const txB64 = toBase64(JSON.stringify(buildSignTxParams(rawTx, from)));
  const appName = getUserCenterAppName();
  return (state: string) =>
    app === 'okx'
      ? walletBridgeUrl(app, 'okx-wallet-sign-bridge', { state, txB64, fromAddress: from, appName })
      : walletBridgeUrl(app, 'wallet-browser-sign', {
          wallet: app,
          state,
          txB64,
          expectedFrom: from,
          appName,
        });
};

/** Has a wallet app sign or send a payment. A signed transaction that differs from the requested one is refused. */
async function signWithWalletApp(
  app: WalletApp,
  rawTx: Hex,
  context: SignTransactionContext,
): Promise<SignTransactionResult> {
  const { expectedFrom, loginMethod, state } = context;
  const connected = app === 'okx' ? await getOkxConnectedAddress() : undefined;
  if (connected && !isSameAddress(connected, expectedFrom)) {
    // The error tells users to change the wallet in OKX: forgetting the address lets the next try ask for it again.
    await forgetOkxConnectedAddress();
    throw buildWalletAddressMismatchError({ bound: expectedFrom, active: connected, loginMethod });
  }
  throwIfCancelled(context);
  await context.onAsking?.();
  const answer = await handOffToWallet({
    app,
    kind: 'sign',
    state,
    expectedAddress: expectedFrom,
    loginMethod,
    page: signBridgeUrl(app, rawTx, expectedFrom),
  });
  if (answer.type !== 'signed') throw new WalletError('notSignedByOkx');
  // A payment that the wallet has sent itself isn't sent again.
  if (answer.txHash) return { txHash: answer.txHash };
  return {
    signedTx: verifySignedTransaction(rawTx, answer.signedTx ?? '', expectedFrom, loginMethod),
  };
}

async function signWithLocalImportedWallet(
  rawTx: Hex,
  { userId, expectedFrom }: SignTransactionContext,
) {
  const signedTx = await signTransactionWithImportedWallet(rawTx, userId, expectedFrom);
  return signedTx && { signedTx };
}

async function resolveTransferChannel(context: SignTransactionContext): Promise<SigningChannel> {
  const { expectedFrom, userId, walletBindSource, loginMethod } = context;
  if (walletBindSource) return walletBindSource;
  const facts = {
    walletBindSource,
    loginMethod,
    preferences: await readSigningPreferences(userId, expectedFrom),
    hasImportedPrivateKey: (await findImportedPrivateKey(userId, expectedFrom)) !== undefined,
    isOkxAddress: isSameAddress(await getOkxConnectedAddress(), expectedFrom),
  };
  if (!isOkxWallet(facts)) return chooseSigningChannel(facts);
  await preferOkxSigning(userId, expectedFrom);
  return 'okx';
}

/**
 * Has the wallet with the account's address sign a payment. Returns the signed transaction, still to be sent, or its
 * hash when the wallet has sent it.
 */
export async function signTransactionRaw(
  rawTx: string,
  given: SignTransactionContext,
): Promise<SignTransactionResult> {
  const context = { ...given, expectedFrom: given.expectedFrom.trim() };
  const { expectedFrom } = context;
  if (!expectedFrom) throw new WalletError('noBoundWallet');
  if (!isHex(rawTx)) throw new WalletError('invalidTransaction');
  switch (await resolveTransferChannel(context)) {
    case 'okx':
      return signWithWalletApp('okx', rawTx, context);
    case 'tokenpocket':
      return signWithWalletApp('tp', rawTx, context);
    case 'binance':
      throw new WalletError('binanceNotSetUp');
    case 'web3auth':
      throw new WalletError('web3authDisabled');
    case 'import': {
      const signed = await signWithLocalImportedWallet(rawTx, context);
      if (!signed) throw new WalletError('keyUnavailable');
      return signed;
    }
    case 'walletconnect': {
      const sent = await sendWithWalletSession(rawTx, context, true);
      if (!sent) throw new WalletError('sessionLost');
      return sent;
    }
    case 'unknown':
      return (
        (await signWithLocalImportedWallet(rawTx, context)) ??
        (await sendWithWalletSession(rawTx, context, false)) ??
        signWithWalletApp('okx', rawTx, context)
      );
  }
}

/** Gives up signing when the payment page is closed: the app doesn't send a payment that is signed from now on. */
export function cancelSigning(): void {
  cancelHandoffs((kind) => kind === 'sign');
  cancelWalletConnection();
  stopAskingElsewhere();
}
