import {
  cancelIncomingCallNotification,
  stopIncomingCallRing,
} from '@/platform/notifications/callNotifications';

/** How somebody learns that they are being called: by the app that they look at, or by the phone. */
export type IncomingCallReminderMode = 'none' | 'in-app' | 'system-notification';

let reminder: { mode: IncomingCallReminderMode; callId: string } = { mode: 'none', callId: '' };

export const getIncomingCallReminderMode = () => reminder.mode;
export const hasIncomingCallReminder = () => reminder.mode !== 'none';
export const reminderModeForNotice = (posted: boolean): IncomingCallReminderMode =>
  posted ? 'system-notification' : 'in-app';

/** Only the call that is reminded of can change it. */
export function setIncomingCallReminder(mode: IncomingCallReminderMode, callId = ''): void {
  const id = callId.trim();
  if (id && reminder.callId && id !== reminder.callId) return;
  reminder = { mode, callId: mode === 'none' ? '' : id || reminder.callId };
}

/** Ends everything that reminds of this call, or of the one that is reminded of. */
export async function dismissIncomingCallAlert(callId = ''): Promise<void> {
  const id = callId.trim() || reminder.callId;
  setIncomingCallReminder('none', id);
  await cancelIncomingCallNotification(id);
  await stopIncomingCallRing(id);
}
