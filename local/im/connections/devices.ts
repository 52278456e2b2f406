import type { Store } from '@/local/store/database';
import { TYPES, type KickType } from '@/platform/im/constants';

/**
 * The signed-in device of each account. A device that was away while another one signed in, or while its session was
 * ended, learns of it when it comes back, instead of taking the account over again.
 */
export function createDevices(store: Store) {
  /** Stops push notifications to this token, whichever account had it. */
  const dropPushToken = (token: string) =>
    store.run("UPDATE im_devices SET pushToken = '' WHERE pushToken = ?", token);
  return {
    dropPushToken,
    setPushToken(user: string, token: string) {
      // The device's former account may have signed out offline, and would still be notified there.
      if (token) dropPushToken(token);
      store.run('UPDATE im_devices SET pushToken = ? WHERE user = ?', token, user);
    },
    /** "" when this person can't be reached by push notifications. */
    pushTokenOf: (user: string) =>
      store.get<{ pushToken: string }>(
        'SELECT pushToken FROM im_devices WHERE user = ? AND endedBy IS NULL',
        user,
      )?.pushToken ?? '',
    takeOver(user: string, device: string) {
      store.run(
        `INSERT INTO im_devices (user, device) VALUES (?, ?)
         ON CONFLICT DO UPDATE SET device = excluded.device, endedBy = NULL,
           pushToken = CASE WHEN device = excluded.device THEN pushToken ELSE '' END`,
        user,
        device,
      );
    },
    end(user: string, reason: KickType) {
      store.run('UPDATE im_devices SET endedBy = ? WHERE user = ?', reason, user);
      store.run(
        'INSERT INTO im_endings VALUES (?, 1) ON CONFLICT DO UPDATE SET count = count + 1',
        user,
      );
    },
    /** How often sessions of this account were ended: credentials from before are void. */
    endings: (user: string) =>
      store.get<{ count: number }>('SELECT count FROM im_endings WHERE user = ?', user)?.count ?? 0,
    /** Why the session of a device has ended; undefined while it goes on. */
    endOf(user: string, device: string): KickType | undefined {
      const holder = store.get<{ device: string; endedBy: KickType | null }>(
        'SELECT device, endedBy FROM im_devices WHERE user = ?',
        user,
      );
      if (holder && holder.device !== device) return TYPES.KICKED_OUT_MULT_DEVICE;
      return holder?.endedBy ?? undefined;
    },
  };
}
export type Devices = ReturnType<typeof createDevices>;
