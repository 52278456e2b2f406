import { accountRecord, textRecord } from '@/foundation/storage/storedRecord';

const shown = accountRecord(
  'vorna_newbie_invite_bind_on_first_task_press',
  textRecord((stored) => (stored === '1' ? stored : undefined)),
);

/** True once for each user, before their first task; a record that can't be kept asks nobody twice. */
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
