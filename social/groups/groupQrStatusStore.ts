import { deviceRecord, jsonRecord } from '@/foundation/storage/storedRecord';

/** Has false for each group whose QR code this phone no longer shows. */
const hidden = deviceRecord(
  'vorna_group_qr_status_v1',
  jsonRecord((stored) => stored),
);

export const isGroupQrEnabled = async (groupID: string): Promise<boolean> =>
  (await hidden.read())?.[groupID.trim()] !== false;

export async function setGroupQrEnabled(groupID: string, isEnabled: boolean): Promise<void> {
  const id = groupID.trim();
  if (!id) return;
  await hidden.update((known = {}) => {
    const { [id]: _before, ...others } = known;
    return isEnabled ? others : { ...others, [id]: false };
  });
}
