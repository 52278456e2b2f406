import { myId } from '@/foundation/session/perAccount';
import { deviceRecord, versionedRecord } from '@/foundation/storage/storedRecord';
import { DEFAULT_VORNA_PRIVACY, readVornaPrivacy, type VornaPrivacy } from './privacy';

const me = () => myId() ?? '';

// The device has a single record, which counts only for the account that wrote it.
const privacyRecord = deviceRecord(
  'vorna_privacy_v1',
  versionedRecord<VornaPrivacy & { owner: string }>(1, (stored) => {
    const privacy = readVornaPrivacy(stored);
    return privacy && { ...privacy, owner: typeof stored.owner === 'string' ? stored.owner : '' };
  }),
);

export async function loadVornaPrivacyFromStorage(): Promise<VornaPrivacy> {
  const stored = await privacyRecord.read();
  if (stored?.owner !== me()) return { ...DEFAULT_VORNA_PRIVACY };
  const { owner: _me, ...privacy } = stored;
  return privacy;
}

export const saveVornaPrivacyToStorage = (privacy: VornaPrivacy): Promise<void> =>
  privacyRecord.write({ ...privacy, owner: me() });
