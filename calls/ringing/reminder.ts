import {
  cancelIncomingCallNotification,
  stopIncomingCallRing,
} from '@/platform/notifications/callNotifications';

/** How an incoming call is announced: by the app on screen, or by the phone. */
export type IncomingCallReminderMode = 'none' | 'in-app' | 'system-notification';

let reminder: { mode: IncomingCallReminderMode; callId: string } = { mode: 'none', callId: '' };

export const getIncomingCallReminderMode = () => reminder.mode;
export const hasIncomingCallReminder = () => reminder.mode !== 'none';
export const reminderModeForNotice = (posted: boolean): IncomingCallReminderMode =>
  posted ? 'system-notification' : 'in-app';

/** Ignores other calls than the one that is being announced. */
export function setIncomingCallReminder(mode: IncomingCallReminderMode, callId = ''): void {
  const id = callId.trim();
  if (id && reminder.callId && id !== reminder.callId) return;
  reminder = { mode, callId: mode === 'none' ? '' : id || reminder.callId };
}

/** Ends the announcement of this call, or of the present one. */
export async function dismissIncomingCallAlert(callId = ''): Promise<void> {
  const id = callId.trim() || reminder.callId;
  setIncomingCallReminder('none', id);
  await cancelIncomingCallNotification(id);
  await stopIncomingCallRing(id);
}
