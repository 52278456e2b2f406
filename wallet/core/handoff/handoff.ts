import type { WalletWindowChange } from '@/platform/wallets/walletApps.types';

/** How long the user may take for everything in the wallet app. */
export const HANDOFF_LIFETIME_MS = 600_000;
/** How long a wallet may still send a payment, also after its hand-off has ended. */
export const LATE_PAYMENT_MS = 1_800_000;
/** A return to the app within this time is the wallet app bouncing the user back, not their own wish. */
const BOUNCE_MS = { from: 600, to: 8000 };
/** An answer may be on its way while the window that sent it closes. */
const CLOSING_MS = 1500;
/** The least time that a wallet app needs to do anything. */
const LEAST_AWAY_MS = 2500;

export interface Patience {
  /** The page is opened once more when the user is thrown back at once. */
  reopensWhenBounced: boolean;
  /** How long an answer may still come after the user has come back; null waits to the end. */
  afterReturnMs: number | null;
}

/** Where the way to a wallet app and back stands. */
export type Handoff = { startedAt: number } & (
  | { step: 'opening'; hasReopened: boolean }
  | { step: 'away'; openedAt: number; hasReopened: boolean }
  | { step: 'back'; openedAt: number; hasReopened: boolean; until: number }
  | { step: 'ended'; by: HandoffEnd }
);

export type HandoffEnd =
  | 'answer'
  | 'failure'
  | 'time'
  /** The user has come back without one. */
  | 'noAnswer'
  | 'cancelled';

export type HandoffEvent =
  { type: 'opened' | WalletWindowChange | 'tick'; at: number } | { type: 'ended'; by: HandoffEnd };

export const beginHandoff = (startedAt: number): Handoff => ({
  step: 'opening',
  startedAt,
  hasReopened: false,
});

export function nextHandoff(state: Handoff, event: HandoffEvent, patience: Patience): Handoff {
  const { startedAt } = state;
  if (state.step === 'ended') return state;
  if (event.type === 'ended') return { step: 'ended', startedAt, by: event.by };
  const { at, type } = event;
  if (at - startedAt >= HANDOFF_LIFETIME_MS) return { step: 'ended', startedAt, by: 'time' };

  const { hasReopened } = state;
  if (state.step === 'opening') {
    return type === 'opened' ? { step: 'away', startedAt, openedAt: at, hasReopened } : state;
  }
  const { openedAt } = state;
  if (type === 'left') return { step: 'away', startedAt, openedAt, hasReopened };
  if (type === 'closed') {
    return { step: 'back', startedAt, openedAt, hasReopened, until: at + CLOSING_MS };
  }
  if (type === 'returned' && state.step === 'away') {
    const away = at - openedAt;
    const isBounced = away >= BOUNCE_MS.from && away <= BOUNCE_MS.to;
    if (patience.reopensWhenBounced && isBounced && !hasReopened) {
      return { step: 'opening', startedAt, hasReopened: true };
    }
    if (patience.afterReturnMs === null) return state;
    const until = Math.max(at, openedAt + LEAST_AWAY_MS) + patience.afterReturnMs;
    return { step: 'back', startedAt, openedAt, hasReopened, until };
  }
  if (state.step === 'back' && at >= state.until) {
    return { step: 'ended', startedAt, by: 'noAnswer' };
  }
  return state;
}

/** The time at which a hand-off gives up waiting. */
export const dueAt = (state: Handoff): number =>
  state.step === 'back' ? state.until : state.startedAt + HANDOFF_LIFETIME_MS;
