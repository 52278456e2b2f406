import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { versionedRecord } from '@/foundation/storage/versionedRecord';
import { DEFAULT_VORNA_PRIVACY, readPrivacy, type VornaPrivacy } from './privacy';

const me = () => currentAuthRef.current?.im.userId ?? '';

// One record lies on the device; it counts only for the account that wrote it.
const record = versionedRecord<VornaPrivacy & { owner: string }>(
  'vorna_privacy_v1',
  1,
  () => ({ ...DEFAULT_VORNA_PRIVACY, owner: '' }),
  (stored) => {
    const privacy = readPrivacy(stored);
    return privacy && { ...privacy, owner: typeof stored.owner === 'string' ? stored.owner : '' };
  },
);

export async function loadVornaPrivacyFromStorage(): Promise<VornaPrivacy> {
  const { owner, ...privacy } = await record.read();
  return owner === me() ? privacy : { ...DEFAULT_VORNA_PRIVACY };
}

export const saveVornaPrivacyToStorage = (privacy: VornaPrivacy): Promise<void> =>
  record.write({ ...privacy, owner: me() });
