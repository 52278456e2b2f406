import { accountRecord, accountsWith, anyText } from '@/foundation/storage/storedRecord';

/** What a log-out deletes, so that the next user of this device can't read it. */
const PRIVATE = [
  'vorna_chat_list_v1',
  'vorna_chat_pages_v1',
  'vorna_discover_feed',
  'vorna_merger_message_cache',
  'vorna_wallet_token_rows',
] as const;

/** Called while nobody is signed in: the app may have been closed before a log-out had deleted these records. */
export async function forgetLeftRecords(): Promise<void> {
  for (const name of PRIVATE) {
    for (const one of await accountsWith(name)) await accountRecord(name, anyText)(one).remove();
  }
}
