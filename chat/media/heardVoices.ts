import { createStore } from '@/foundation/flow/store';
import { myId } from '@/foundation/session/perAccount';
import { accountRecord, versionedRecord } from '@/foundation/storage/storedRecord';
import type { IMMessage } from '@/platform/im/models/messages';

interface HeardVoices {
  /** Seconds. Voice messages from before this device kept count don't show as unheard. */
  since: number;
  /** Message ids, newest last. */
  ids: readonly string[];
}

const MOST = 500;
const NONE: HeardVoices = { since: Infinity, ids: [] };

const recordOf = accountRecord(
  'vorna_heard_voices',
  versionedRecord<HeardVoices>(1, ({ since, ids }) =>
    typeof since === 'number' && Array.isArray(ids)
      ? { since, ids: ids.filter((id) => typeof id === 'string') }
      : undefined,
  ),
);

/** The voice messages that were played here, of the account in `account`. */
export const heardVoices = createStore(NONE);
let account = '';

/** Begins with the session, so that the first voice message on this device counts as unheard, too. */
export function loadHeardVoices(): void {
  const user = myId();
  if (!user || user === account) return;
  account = user;
  heardVoices.set(NONE);
  const record = recordOf(user);
  void record.read().then((kept) => {
    if (account !== user) return;
    const known = kept ?? { since: Math.floor(Date.now() / 1000), ids: [] };
    heardVoices.set(known);
    if (!kept) record.write(known).catch(warn);
  });
}

const warn = (error: unknown) => console.warn('[chat] heard voice messages not kept', error);

export const isUnheard = (
  { flow, ID, time }: Pick<IMMessage, 'flow' | 'ID' | 'time'>,
  { since, ids }: HeardVoices,
): boolean => flow === 'in' && time >= since && !ids.includes(ID);

export function markVoiceHeard(message: IMMessage): void {
  const known = heardVoices.get();
  if (!isUnheard(message, known)) return;
  const next = { ...known, ids: [...known.ids, message.ID].slice(-MOST) };
  heardVoices.set(next);
  recordOf(account).write(next).catch(warn);
}
