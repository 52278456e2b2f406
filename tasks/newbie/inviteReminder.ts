import { accountRecord, textRecord } from '@/foundation/storage/storedRecord';

const shown = accountRecord(
  'vorna_newbie_invite_bind_on_first_task_press',
  textRecord((stored) => (stored === '1' ? stored : undefined)),
);

/** True once per user, before their first task; also false if the device can't store it. */
export async function claimNewbieInviteBindOnFirstTaskPressReminder(
  userKey: string,
): Promise<boolean> {
  if (!userKey) return false;
  try {
    if (await shown(userKey).read()) return false;
    await shown(userKey).write('1');
    return true;
  } catch (error) {
    console.warn('[tasks] reminder not kept', error);
    return false;
  }
}
