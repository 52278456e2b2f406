/*
 * Looks for a pending notification choice after sign-in and on each return to the foreground, and
 * hands it to `applyCallNotificationAction`. Each time it looks at once, after 250 ms and after
 * 800 ms.
 */
import { useEffect } from 'react';
import { useAuth } from '@/foundation/session/AuthProvider';
import { onForeground } from '@/platform/device/appState';
import {
  consumePendingCallNotificationAction,
  isCallNotificationSupported,
} from '@/platform/notifications/callNotifications';
import { applyCallNotificationAction } from './callNotificationActions';

/** The native side may need a moment until it knows what was tapped. */
const LOOKS_AFTER_MS = [0, 250, 800];

/** Carries out what the user chose on the notification of an incoming call. */
export function CallNotificationBootstrap() {
  const { auth } = useAuth();
  const accessToken = auth?.accessToken;
  useEffect(() => {
    if (!accessToken || !isCallNotificationSupported()) return undefined;
    // Keyed by action and call, such as `accept:42`, so a choice reported twice is carried out
    // once. A new access token starts with an empty set.
    const handled = new Set<string>();
    let timers: ReturnType<typeof setTimeout>[] = [];
    let isActive = true;
    const look = async () => {
      const chosen = await consumePendingCallNotificationAction();
      const key = chosen && `${chosen.action}:${chosen.callId}`;
      if (!isActive || !key || handled.has(key)) return;
      handled.add(key);
      await applyCallNotificationAction(chosen);
    };
    const stop = () => timers.forEach(clearTimeout);
    const begin = () => {
      // A quick return to the foreground replaces the looks still waiting instead of adding three
      // more.
      stop();
      timers = LOOKS_AFTER_MS.map((wait) => setTimeout(() => void look(), wait));
    };
    begin();
    const end = onForeground(begin);
    return () => {
      isActive = false;
      stop();
      end();
    };
  }, [accessToken]);
  return null;
}
