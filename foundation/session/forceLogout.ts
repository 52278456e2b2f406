import { ApiError } from '@/foundation/api/apiError';
import {
  isAccountStatusDeniedError,
  isAuthSessionExpiredError,
  isDenied,
} from '@/foundation/api/refusals';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showAccountStatusDeniedAlert } from './accountDenied';
import { finishBeforeSignOut } from './beforeSignOut';
import { currentAuthRef } from './currentAuthRef';
import { whileSignedIn } from './perAccount';
import type { AuthData } from './session.types';
import { clearLocalSessionForRelogin } from './teardown';

export interface ForceLogoutEvent {
  source: 'api' | 'im_kicked';
  status?: number;
  errorCode?: string;
  userStatus?: string;
  appealToken?: string;
  /** How the chat service ended the login. */
  kickType?: string;
}
export type ForceLogoutHandler = (event: ForceLogoutEvent) => Promise<void>;

let handler: ForceLogoutHandler | null = null;
let isSessionActive = false;
/** The logout that is under way, and why the session has ended meanwhile; each belongs to one session. */
let running: { missed?: ForceLogoutEvent } | null = null;

export function setSessionForceLogoutHandler(next: ForceLogoutHandler | null): void {
  handler = next;
}

export function setSessionActive(active: boolean): void {
  isSessionActive = active;
  if (!active) running = null;
}

/**
 * Keeps refusals during a logout or an account deletion from starting a forced logout with its alert. If that fails,
 * the user stays, so the forced logout follows.
 */
export async function withoutForcedLogout(run: () => Promise<void>): Promise<void> {
  const own: NonNullable<typeof running> = (running = {});
  try {
    await run();
    own.missed = undefined;
  } finally {
    if (running === own) {
      running = null;
      if (own.missed) void requestForceLogout(own.missed);
    }
  }
}

async function forceLogout(event: ForceLogoutEvent): Promise<void> {
  try {
    if (handler) return await handler(event);
    await clearLocalSessionForRelogin(null);
    setSessionActive(false);
  } catch (error) {
    console.error('[sessionForceLogout] handler failed:', error);
  }
}

/** Starts a forced logout; further events while it runs are ignored. */
export async function requestForceLogout(event: ForceLogoutEvent): Promise<void> {
  if (event.source === 'api' && !isSessionActive) return;
  if (running) running.missed ??= event;
  else await withoutForcedLogout(() => forceLogout(event));
}

export function shouldForceLogoutFromApiError(error: unknown): boolean {
  return isAccountStatusDeniedError(error) || isAuthSessionExpiredError(error);
}

/**
 * All clients pass their errors to this function, which ends the session when an error means that it is over. With the
 * `token` of the failed call, a late refusal of an earlier session has no effect on the present one.
 */
export function notifyApiErrorMayForceLogout(error: unknown, token?: string | null): void {
  if (!shouldForceLogoutFromApiError(error)) return;
  if (token && token !== currentAuthRef.current?.accessToken) return;
  const { code, errorCode, userStatus, appealToken } =
    error instanceof ApiError ? error : ({} as Partial<ApiError>);
  void requestForceLogout({ source: 'api', status: code, errorCode, userStatus, appealToken });
}

type SessionEnd = 'expired' | 'signedInElsewhere' | 'denied';

const KICKED: Partial<Record<string, SessionEnd>> = {
  userSigExpired: 'expired',
  multipleAccount: 'signedInElsewhere',
  multipleDevice: 'signedInElsewhere',
};

export function sessionEndOf(event: ForceLogoutEvent): SessionEnd {
  if (isDenied(event.errorCode, event.userStatus)) return 'denied';
  return event.source === 'im_kicked' ? (KICKED[event.kickType ?? ''] ?? 'denied') : 'expired';
}

/** Ends the session and says why; `onConfirm` runs once the user has answered. */
export async function runDefaultForceLogout(
  event: ForceLogoutEvent,
  session: AuthData | null,
  setAuth: (auth: null) => void,
  onConfirm: () => void,
): Promise<void> {
  const end = sessionEndOf(event);
  const isHere = session ? whileSignedIn() : () => true;
  // The services refuse this session by now, so unfinished changes aren't waited for.
  void finishBeforeSignOut(0);
  await clearLocalSessionForRelogin(session);
  // A newer session must not be cleared.
  if (!isHere()) return;
  setAuth(null);
  setSessionActive(false);
  if (end === 'denied') {
    showAccountStatusDeniedAlert({ appealToken: event.appealToken, onConfirm, hidesPage: true });
    return;
  }
  showThemedAlert({
    title: t('session.noticeTitle'),
    message: t(end === 'expired' ? 'session.expired' : 'session.signedInElsewhere'),
    cancelable: false,
    hidesPage: true,
    buttons: [{ text: t('common.confirm'), onPress: onConfirm }],
  });
}
