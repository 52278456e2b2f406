import * as z from 'zod/mini';
import { isRecord } from '@/foundation/api/records';
import { listenToChat } from '@/foundation/chat/chatClient';
import { createStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { filledText, readAs, type Schema } from '@/foundation/schemas/schemas';
import { withAccount } from '@/foundation/session/perAccount';
import { accountRecord, deviceRecord, versionedRecord } from '@/foundation/storage/storedRecord';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { onForegroundChange } from '@/platform/device/appState';
import { EVENT, StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { extractBlacklistErrorFromMessage, extractMuteErrorFromMessage } from './sendRefusals';
import {
  nextSendFailure,
  type SendFailureReason,
  type SendFailureRecord,
} from './sendFailureRules';
import { isRefusalTold } from './sendGuard';
import { clearSendBlock } from './sendBlock';
import { dropSentFiles, keepUnsentFiles, withUnsentFiles } from './unsentFiles';

type Failures = ReadonlyMap<string, SendFailureRecord>;
interface StoredFailures {
  failures: Record<string, unknown>;
}

const SAVE_DELAY_MS = 300;

const makeSendFailureKey = ({ conversationID, ID }: IMMessage): string =>
  `${conversationID}::${ID}`;

/** Which own messages count as failed now, by their ids. */
export const failedSends = createStore<ReadonlyMap<string, SendFailureReason | undefined>>(
  new Map(),
);

/** An unsent message as stored by this module, with the fields that showing or sending it again needs. */
const unsentMessage = z.looseObject({
  ID: filledText,
  conversationID: filledText,
  from: filledText,
  type: filledText,
  payload: z.record(z.string(), z.unknown()),
}) as unknown as Schema<IMMessage>;
const storedFailure = z.object({
  failAtMs: z.number(),
  reason: z.catch(z.optional(z.enum(['timeout', 'muted', 'blacklist'])), undefined),
  message: unsentMessage,
}) satisfies Schema<SendFailureRecord>;

function readFailure(value: unknown, owner: string): SendFailureRecord | undefined {
  const failure = readAs(storedFailure, value);
  return failure?.message.from === owner ? failure : undefined;
}

/** The entries are not checked yet: they may belong to other accounts. */
const form = versionedRecord<StoredFailures>(1, ({ failures: stored }) => ({
  failures: isRecord(stored) ? stored : {},
}));
const ownRecord = accountRecord('vorna_send_failure_v1', form);
/** Earlier versions kept the failures of all accounts on this phone in one record. */
const sharedRecord = deviceRecord('vorna_send_failure_v1', form);

/** Moves the account's own failures out of the shared record. */
async function takeOwnOfShared(owner: string): Promise<void> {
  const entries = Object.entries((await sharedRecord.read())?.failures ?? {});
  const own = entries.filter(([, value]) => readFailure(value, owner));
  if (own.length === 0) return;
  await ownRecord(owner).update((known) => ({
    failures: { ...Object.fromEntries(own), ...known?.failures },
  }));
  const others = entries.filter((entry) => !own.includes(entry));
  await sharedRecord.update(() =>
    others.length > 0 ? { failures: Object.fromEntries(others) } : undefined,
  );
}

function openFailures(me: string, isHere: () => boolean) {
  let failures: Failures = new Map();
  let saved: Failures = failures;
  let saveTimer: ReturnType<typeof setTimeout> | undefined;
  let saving = Promise.resolve();
  let dueTimer: ReturnType<typeof setTimeout> | undefined;

  /** Shows the messages that have failed by now, and runs again when the next one does. */
  function publishFailedSends(): void {
    const now = Date.now();
    const all = [...failures.values()];
    const failed = all.filter(({ failAtMs }) => failAtMs <= now);
    const known = failedSends.get();
    if (
      failed.length !== known.size ||
      failed.some(({ message: { ID }, reason }) => !known.has(ID) || known.get(ID) !== reason)
    ) {
      failedSends.set(new Map(failed.map(({ message, reason }) => [message.ID, reason])));
    }
    clearTimeout(dueTimer);
    const next = Math.min(...all.map(({ failAtMs }) => failAtMs).filter((due) => due > now));
    if (Number.isFinite(next)) dueTimer = setTimeout(publishFailedSends, next - now);
  }

  async function saveSendFailures(): Promise<void> {
    const [before, after] = [saved, failures];
    if (before === after || (before.size === 0 && after.size === 0)) return;
    // Reads the stored record again, and changes only the entries that changed here.
    await ownRecord(me).update((stored) => {
      const others = Object.entries(stored?.failures ?? {}).filter(([key]) => !before.has(key));
      const left = [...others, ...after];
      return left.length > 0 ? { failures: Object.fromEntries(left) } : undefined;
    });
    saved = after;
    const added = [...after].filter(([key]) => !before.has(key));
    await Promise.all(added.map(([, { message }]) => keepUnsentFiles(me, message)));
  }

  function saveNow(): void {
    clearTimeout(saveTimer);
    saveTimer = undefined;
    const storing = saveSendFailures().catch((error: unknown) =>
      console.warn('[chat] unsent messages not stored', error),
    );
    saving = saving.then(() => storing);
  }

  /** Runs in the background. */
  function tidyUp(unsent: Parameters<typeof dropSentFiles>[1]): void {
    dropSentFiles(me, unsent).catch((error: unknown) =>
      console.warn('[chat] sent files not tidied up', error),
    );
  }

  async function storedUnsent(): Promise<IMMessage[]> {
    const stored = (await ownRecord(me).load())?.failures ?? {};
    return Object.values(stored).flatMap((value) => readFailure(value, me)?.message ?? []);
  }

  function change(key: string, failure: SendFailureRecord | undefined): void {
    if (failures.get(key) === failure) return;
    const next = new Map(failures);
    if (failure) next.set(key, failure);
    else next.delete(key);
    failures = next;
    publishFailedSends();
    // Most messages arrive before it is worth a note.
    saveTimer ??= setTimeout(saveNow, SAVE_DELAY_MS);
  }

  async function loadSendFailures(): Promise<void> {
    await takeOwnOfShared(me).catch((error: unknown) =>
      console.warn('[chat] earlier unsent messages not read', error),
    );
    const stored = (await ownRecord(me).read())?.failures ?? {};
    const found = await Promise.all(
      Object.entries(stored).map(async ([key, value]) => {
        const failure = readFailure(value, me);
        const message = failure && (await withUnsentFiles(me, failure.message).catch(() => null));
        return message ? [[key, { ...failure, message }] as const] : [];
      }),
    );
    if (!isHere()) return;
    saved = new Map(found.flat());
    // Failures since then are newer.
    failures = new Map([...saved, ...failures]);
    publishFailedSends();
    dropDelivered();
    tidyUp(() => [...failures.values()].map(({ message }) => message));
  }

  /** A message in the history was delivered, even if the app ended before it was told. */
  function dropDelivered(): void {
    for (const [key, failure] of failures) {
      const found = TUIStore.getMessageModel(failure.message.ID);
      if (found?.status !== 'success') continue;
      change(key, nextSendFailure(failure, found, { now: Date.now() }));
    }
  }

  /** Called for every send, in any conversation. */
  function hear(message: IMMessage): void {
    if (message.from !== me) return;
    const refusal = extractBlacklistErrorFromMessage(message)
      ? 'blacklist'
      : extractMuteErrorFromMessage(message)
        ? 'muted'
        : undefined;
    const key = makeSendFailureKey(message);
    const known = failures.get(key);
    change(key, nextSendFailure(known, message, { now: Date.now(), refusal }));
    if (message.status === 'fail') saveNow();
    // Old ones are told of, too, when they are read or recalled.
    if (message.status === 'success' && known) clearSendBlock(message.conversationID);
  }

  const loading = loadSendFailures();
  return {
    has: (message: IMMessage) => failures.has(makeSendFailureKey(message)),
    /** None once the user has signed out. */
    async all() {
      await loading;
      return isHere() ? [...failures.values()] : [];
    },
    hear,
    drop: (message: IMMessage) => change(makeSendFailureKey(message), undefined),
    dropDelivered,
    /** Saves pending changes now. */
    flush: () => saveTimer && saveNow(),
    end() {
      clearTimeout(dueTimer);
      if (saveTimer) saveNow();
      failedSends.set(new Map());
      // Nothing delivered stays for the next person at this device.
      void saving.then(() => tidyUp(storedUnsent));
    },
  };
}
const failuresNow = withAccount(openFailures, ({ end }) => end());

// Followed for all chats: the user may have left the chat while the message was on its way.
TUIChatService.followSends((message) => failuresNow()?.hear(message));
TUIStore.watch(StoreName.CHAT, { messageList: () => failuresNow()?.dropDelivered() });
onForegroundChange((isHere) => !isHere && failuresNow()?.flush());
listenToChat({
  [EVENT.MESSAGE_DELETED]({ data }) {
    if (!data.IDs) void deleteFailuresOf(data.conversationID);
  },
});

/** What was refused goes with the history of its chat, or it would stand there alone when the chat comes back. */
async function deleteFailuresOf(conversationID: string): Promise<void> {
  const now = Date.now();
  for (const { failAtMs, message } of (await failuresNow()?.all()) ?? []) {
    const isFailed = failAtMs <= now && message.conversationID === conversationID;
    if (isFailed) await deleteFailedMessage(message);
  }
}

/** Puts the unsent messages of an open conversation back in their places after a restart. */
export async function restoreFailedSends(
  conversationID: string,
  isListed: (ID: string) => boolean,
): Promise<void> {
  const failures = (await failuresNow()?.all()) ?? [];
  const missing = failures.flatMap(({ message }) =>
    message.conversationID === conversationID && !isListed(message.ID) ? [{ ...message }] : [],
  );
  if (missing.length > 0) TUIChatService.show(missing);
}

export async function resendMessage(message: IMMessage): Promise<void> {
  try {
    await TUIChatService.resendMessage(message);
  } catch (error) {
    console.warn('[chat] resend failed', error);
    // If the user has deleted the message meanwhile, its failure isn't shown.
    if (!isRefusalTold(error) && failuresNow()?.has(message)) {
      showThemedAlert({ message: t('chat.resendFailed') });
    }
  }
}

export async function deleteFailedMessage(message: IMMessage): Promise<void> {
  failuresNow()?.drop(message);
  try {
    await TUIChatService.deleteMessage([message]);
  } catch (error) {
    console.warn('[chat] unsent message not deleted', error);
  }
}
