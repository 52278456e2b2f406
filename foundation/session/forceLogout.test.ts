import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ApiError } from '@/foundation/api/apiError';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import {
  notifyApiErrorMayForceLogout,
  requestForceLogout,
  runDefaultForceLogout,
  sessionEndOf,
  setSessionActive,
  setSessionForceLogoutHandler,
  withoutForcedLogout,
  type ForceLogoutEvent,
} from './forceLogout';
import { currentAuthRef } from './currentAuthRef';
import type { AuthData } from './session.types';
import { clearLocalSessionForRelogin, setTeardownSteps, type TeardownSteps } from './teardown';

const shown: (string | undefined)[] = [];
const steps: string[] = [];
const setAuth = vi.fn();

const known: TeardownSteps = {
  walletPreferences: async () => () => void steps.push('walletPreferences'),
  im: () => Promise.reject(new Error('not loaded')),
  callKit: async () => () => Promise.reject(new Error('offline')),
  push: async () => () => void steps.push('push'),
};

beforeEach(() => {
  shown.length = 0;
  steps.length = 0;
  setAuth.mockClear();
  registerThemedAlertEmitter(({ title, message }) => shown.push(`${title}: ${message}`));
  setTeardownSteps(known);
  setSessionActive(true);
  setSessionForceLogoutHandler((event) => runDefaultForceLogout(event, null, setAuth, () => {}));
});

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

describe('forced logout', () => {
  it('happens once for three refused requests, in order and past a failing step', async () => {
    for (let n = 0; n < 3; n += 1) notifyApiErrorMayForceLogout(new ApiError(401, 'Unauthorized'));
    await settled();
    expect(steps).toEqual(['push', 'walletPreferences']);
    expect(setAuth.mock.calls).toEqual([[null]]);
    expect(shown).toEqual(['Signed out: Your session has ended. Please sign in again.']);
    notifyApiErrorMayForceLogout(new ApiError(401, 'late answer'));
    await settled();
    expect(shown).toHaveLength(1);
  });

  it('is not asked for by a late answer to an earlier session', async () => {
    currentAuthRef.current = { accessToken: 'new', im: { userId: 'me' } } as AuthData;
    notifyApiErrorMayForceLogout(new ApiError(401, 'Unauthorized'), 'old');
    await settled();
    expect(setAuth).not.toHaveBeenCalled();
    notifyApiErrorMayForceLogout(new ApiError(401, 'Unauthorized'), 'new');
    await settled();
    expect(setAuth).toHaveBeenCalledOnce();
  });

  it('of one account leaves the next alone, and tears nothing down twice', async () => {
    const enter = (accessToken: string) => {
      currentAuthRef.current = { accessToken, im: { userId: accessToken } } as AuthData;
      return currentAuthRef.current;
    };
    let finish = () => {};
    const teardown = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
    setTeardownSteps({ push: async () => teardown });
    const maya = enter('maya');
    const forced = runDefaultForceLogout({ source: 'api' }, maya, setAuth, () => {});
    const own = clearLocalSessionForRelogin(maya);
    await settled();
    finish();
    enter('leo');
    await Promise.all([own, forced]);
    expect(teardown).toHaveBeenCalledOnce();
    expect([setAuth.mock.calls, shown]).toEqual([[], []]);
  });

  it('comes to its end though a service never answers', async () => {
    vi.useFakeTimers();
    setTeardownSteps({ ...known, push: async () => () => new Promise(() => {}) });
    notifyApiErrorMayForceLogout(new ApiError(401, 'Unauthorized'));
    await vi.advanceTimersByTimeAsync(20_000);
    vi.useRealTimers();
    expect(steps).toEqual(['walletPreferences']);
    expect(shown).toHaveLength(1);
  });

  it('waits for a deletion that refuses the session, and follows only if that fails', async () => {
    const deletion = (outcome: Promise<void>) =>
      withoutForcedLogout(async () => {
        await requestForceLogout({ source: 'im_kicked', kickType: 'multipleDevice' });
        expect(steps).toEqual([]);
        await outcome;
      });
    await deletion(Promise.resolve());
    await settled();
    expect(steps).toEqual([]);
    await expect(deletion(Promise.reject(new Error('no answer')))).rejects.toThrow('no answer');
    await settled();
    expect(shown).toEqual([expect.stringContaining('signed in on another device')]);
  });

  it('lets ordinary failures pass', async () => {
    notifyApiErrorMayForceLogout(new ApiError(500, 'broken'));
    notifyApiErrorMayForceLogout(new TypeError('Failed to fetch'));
    await settled();
    expect(steps).toEqual([]);
  });

  it('recovers from a handler that fails', async () => {
    setSessionForceLogoutHandler(() => Promise.reject(new Error('no')));
    await requestForceLogout({ source: 'im_kicked' });
    const handler = vi.fn(async () => {});
    setSessionForceLogoutHandler(handler);
    await requestForceLogout({ source: 'im_kicked' });
    expect(handler).toHaveBeenCalledOnce();
  });

  it.each<[ForceLogoutEvent, string]>([
    [{ source: 'im_kicked', kickType: 'multipleDevice' }, 'signedInElsewhere'],
    [{ source: 'im_kicked', kickType: 'userSigExpired' }, 'expired'],
    [{ source: 'im_kicked', kickType: 'userSigExpired', userStatus: 'suspended' }, 'denied'],
    [{ source: 'im_kicked' }, 'denied'],
    [{ source: 'api', status: 401 }, 'expired'],
    [{ source: 'api', userStatus: 'suspended' }, 'denied'],
  ])('%j reads as %s', (event, end) => {
    expect(sessionEndOf(event)).toBe(end);
  });
});
