import { anyText, deviceRecord } from '@/foundation/storage/storedRecord';

/** The address that OKX has proved last: a wallet of unknown origin with this address is one of OKX. */
const record = deviceRecord('vorna_okx_connected_address', anyText);

export const getOkxConnectedAddress = async (): Promise<string | undefined> =>
  (await record.read())?.trim() || undefined;

export const setOkxConnectedAddress = (address: string): Promise<void> =>
  record.write(address.trim().toLowerCase());

export const forgetOkxConnectedAddress = (): Promise<void> => record.remove();
