import { withAccount } from '@/foundation/session/perAccount';
import { accountRecord, accountsWith, jsonRecord } from '@/foundation/storage/storedRecord';
import {
  canResolveMergerSubMessageContent,
  normalizeMergerSubMessage,
  type MergerSubMessage,
} from './mergerSubMessage';

const KEPT_MS = 30 * 24 * 3600 * 1000;

interface MergerMessageCacheRecord {
  /** Milliseconds. */
  savedAt: number;
  messageList: MergerSubMessage[];
}

export const isMergerMessageListReady = (messages: readonly MergerSubMessage[]) =>
  messages.length > 0 && messages.every(canResolveMergerSubMessageContent);

/** By account id and, behind a colon, the id of the message that carries the history. */
export const keptHistory = accountRecord(
  'vorna_merger_message_cache',
  jsonRecord<MergerMessageCacheRecord>(({ savedAt, messageList }) => {
    if (typeof savedAt !== 'number' || !Array.isArray(messageList)) return undefined;
    const messages = messageList.map(normalizeMergerSubMessage);
    const isFresh = Date.now() - savedAt <= KEPT_MS;
    return isFresh && isMergerMessageListReady(messages)
      ? { savedAt, messageList: messages }
      : undefined;
  }),
);

const warn = (error: unknown) => console.warn('[IM] history not kept', error);

/** Deletes stored histories, so that the next user of this device can't read them and none is kept for ever. */
async function removeKeptHistories(owner: string, which: 'old' | 'all'): Promise<void> {
  for (const key of await accountsWith('vorna_merger_message_cache')) {
    if (!key.startsWith(`${owner}:`)) continue;
    const history = keptHistory(key);
    if (which === 'all' || !(await history.read())) await history.remove();
  }
}

/** Deletes old histories when their account signs in, and all of them when it signs out. */
export const cleanKeptHistories = withAccount(
  (me) => {
    void removeKeptHistories(me, 'old').catch(warn);
    return me;
  },
  (me) => void removeKeptHistories(me, 'all').catch(warn),
);
