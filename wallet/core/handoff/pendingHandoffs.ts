import { asFilledText, asNumber } from '@/foundation/api/records';
import { deviceRecord, jsonRecord } from '@/foundation/storage/storedRecord';
import { HANDOFF_LIFETIME_MS, LATE_PAYMENT_MS } from './handoff';
import type { WalletApp } from './returnLinks';

/** What outlives the app while the user is in a wallet app, so that a late answer is known again. */
export interface PendingHandoff {
  state: string;
  createdAt: number;
  /** Of a payment: what the wallet was asked to sign. */
  rawTx?: string;
  expectedFrom?: string;
  /** Who pays; somebody else may be signed in when the answer comes. */
  userId?: string;
  /** Its page was closed: what is only signed is not sent, but what the wallet has sent is paid. */
  isGivenUp?: boolean;
  /** What the wallet has answered, until it is finished: the app may be closed before. */
  signedTx?: string;
  txHash?: string;
}

const form = jsonRecord<PendingHandoff>((stored) => {
  const state = asFilledText(stored.state);
  const createdAt = asNumber(stored.createdAt);
  if (!state || createdAt === undefined) return undefined;
  const rawTx = asFilledText(stored.rawTx);
  const expectedFrom = asFilledText(stored.expectedFrom);
  const userId = asFilledText(stored.userId);
  const signedTx = asFilledText(stored.signedTx);
  const txHash = asFilledText(stored.txHash);
  return {
    state,
    createdAt,
    ...(rawTx && { rawTx }),
    ...(expectedFrom && { expectedFrom }),
    ...(userId && { userId }),
    ...(stored.isGivenUp === true && { isGivenUp: true }),
    ...(signedTx && { signedTx }),
    ...(txHash && { txHash }),
  };
});

/** A connection or a proof that comes back to a restarted app is asked for again instead. */
export const pendingHandoffs = {
  login: {
    okx: deviceRecord('vorna_okx_login_pending', form),
    tp: deviceRecord('vorna_browser_wallet_login_pending', form),
  },
  sign: {
    okx: deviceRecord('vorna_okx_sign_pending', form),
    tp: deviceRecord('vorna_browser_wallet_sign_pending', form),
  },
};

const LIFETIME_MS = { login: HANDOFF_LIFETIME_MS, sign: LATE_PAYMENT_MS };

/** The record that an answer belongs to. One that is too old counts as none, unless the wallet has paid. */
export async function findPending(kind: 'login' | 'sign', app: WalletApp, state: string) {
  const record = await pendingHandoffs[kind][app].read();
  const isAlive = record && (record.txHash || Date.now() - record.createdAt <= LIFETIME_MS[kind]);
  return isAlive && record.state === state ? record : undefined;
}

export async function forgetPending(kind: 'login' | 'sign', app: WalletApp, state: string) {
  await pendingHandoffs[kind][app].update((known) => (known?.state === state ? undefined : known));
}

export const keepAnswer = (
  app: WalletApp,
  state: string,
  answer: Pick<PendingHandoff, 'signedTx' | 'txHash'>,
): Promise<void> =>
  pendingHandoffs.sign[app].update((known) =>
    known?.state === state ? { ...known, ...answer } : known,
  );

export const giveUpPayment = (app: WalletApp, state: string): Promise<void> =>
  pendingHandoffs.sign[app].update((known) =>
    known?.state === state ? { ...known, isGivenUp: true } : known,
  );
