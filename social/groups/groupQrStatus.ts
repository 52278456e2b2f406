import { parseJsonRecord } from '@/chat/kinds/customPayload';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { keyValue } from '@/platform/storage/keyValue';

/** Holds false for each group whose QR code this phone no longer shows. */
const KEY = 'vorna_group_qr_status_v1';

const inTurn = serialQueue();

const read = async () => parseJsonRecord(await keyValue.getItem(KEY).catch(() => undefined)) ?? {};

export const isGroupQrEnabled = (groupID: string): Promise<boolean> =>
  inTurn(async () => (await read())[groupID.trim()] !== false);

export function setGroupQrEnabled(groupID: string, isEnabled: boolean): Promise<void> {
  const id = groupID.trim();
  return inTurn(async () => {
    if (!id) return;
    const { [id]: _before, ...others } = await read();
    await keyValue.setItem(KEY, JSON.stringify(isEnabled ? others : { ...others, [id]: false }));
  });
}
