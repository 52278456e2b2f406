import type { PlainTextKey } from '@/foundation/i18n/texts';

/** "unknown" as long as no sign-in to the call kit has ended. */
export type CallKitLoginState = 'unknown' | 'ready' | 'failed' | 'disabled';

let login: { state: CallKitLoginState; error: string } = { state: 'unknown', error: '' };

export const getCallKitLoginState = (): CallKitLoginState => login.state;
export const getCallKitLastError = (): string => login.error;

export const markCallKitReady = (): void => void (login = { state: 'ready', error: '' });
export const markCallKitLoggedOut = (): void => void (login = { state: 'unknown', error: '' });
export const markCallKitFailed = (reason = ''): void =>
  void (login = { state: 'failed', error: reason.trim() });
export const markCallKitDisabled = (reason = ''): void =>
  void (login = { state: 'disabled', error: reason.trim() });

// Whether this platform makes no calls through the call kit. A build for one that doesn't changes this.
export const isCallKitDisabledOnThisPlatform = () => false;

const NOT_READY = {
  unknown: 'call.notReady',
  ready: null,
  failed: 'call.loginFailed',
  disabled: 'call.iosDisabled',
} as const satisfies Record<CallKitLoginState, PlainTextKey | null>;

/** Why no call can be placed through the call kit now; null when one can. */
export const getCallKitNotReadyMessageKey = () => NOT_READY[login.state];
