import * as z from 'zod/mini';
import { errorReason } from '@/foundation/errors/errorReason';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { listOf, readAs, type Schema } from '@/foundation/schemas/schemas';
import { myId, whileHere } from '@/foundation/session/perAccount';
import { registerSessionObserver } from '@/foundation/session/sessionObservers';
import type { AccountRecordName } from '@/foundation/storage/recordNames';
import { accountRecord, jsonRecord } from '@/foundation/storage/storedRecord';
import { onForeground } from '@/platform/device/appState';
import { onNetworkChange } from '@/platform/device/network';

interface OutboxRules<Item extends object> {
  record: AccountRecordName;
  item: Schema<Item>;
  keyOf(item: Item): string;
  /**
   * Tells whoever must know; resolves once they do. It may run again for the same item, also after a start of
   * the app, so whoever is told recognises the item by its key. `isHere` ends with the session.
   */
  send(item: Item, isHere: () => boolean): Promise<void>;
  /** Hears of an item that was turned down for good; it is dropped then. */
  onRefused?(item: Item, error: unknown): void;
}

export interface Outbox<Item> {
  /** Resolves once the item is on the device: from then on it isn't lost. Sending goes on behind it. */
  put(item: Item): Promise<void>;
  waiting(): Promise<Item[]>;
  /** Sends what waits now, one after another. */
  send(): Promise<void>;
}

/** Whatever these are for, a later try can end differently. */
const PASSING = new Set([
  'offline',
  'timeout',
  'tooOften',
  'serverFailed',
  'signedOut',
  'notBegun',
]);
const FIRST_WAIT_MS = 3000;
const LONGEST_WAIT_MS = 300_000;

/** For what must not get lost: kept on the device until somebody has taken it, however often the app ends meanwhile. */
export function createOutbox<Item extends object>(rules: OutboxRules<Item>): Outbox<Item> {
  const { keyOf } = rules;
  const items = z.object({ items: listOf(rules.item) });
  const recordOf = accountRecord(
    rules.record,
    jsonRecord<{ items: Item[] }>((stored) => readAs(items, stored)),
  );
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wait = FIRST_WAIT_MS;

  const change = (me: string, next: (all: Item[]) => Item[]) =>
    recordOf(me).update((known) => {
      const kept = next(known?.items ?? []);
      return kept.length > 0 ? { items: kept } : undefined;
    });
  const waitingOf = async (me: string) => (await recordOf(me).read())?.items ?? [];

  /** False when it has to be tried again. */
  async function tell(me: string, item: Item, isHere: () => boolean): Promise<boolean> {
    try {
      await rules.send(item, isHere);
    } catch (error) {
      if (!isHere() || PASSING.has(errorReason(error) ?? '')) return false;
      rules.onRefused?.(item, error);
    }
    await change(me, (all) => all.filter((one) => keyOf(one) !== keyOf(item)));
    return true;
  }

  const sendAll = singleFlight(
    async (me: string) => {
      clearTimeout(timer);
      const isHere = whileHere();
      let hasFailed = false;
      const tried = new Set<string>();
      const next = async () => (await waitingOf(me)).find((item) => !tried.has(keyOf(item)));
      for (let item = await next(); item && isHere(); item = await next()) {
        tried.add(keyOf(item));
        if (!(await tell(me, item, isHere))) hasFailed = true;
      }
      if (!isHere()) return;
      wait = hasFailed ? Math.min(wait * 2, LONGEST_WAIT_MS) : FIRST_WAIT_MS;
      if (hasFailed) timer = setTimeout(() => void send(), wait);
    },
    (me) => me,
  );

  async function send(): Promise<void> {
    const me = myId();
    if (me) await sendAll(me);
  }

  registerSessionObserver(() => void send());
  onForeground(() => void send());
  onNetworkChange(() => void send());

  return {
    async put(item) {
      const me = myId();
      if (!me) return;
      await change(me, (all) => [...all.filter((one) => keyOf(one) !== keyOf(item)), item]);
      void send();
    },
    waiting: async () => {
      const me = myId();
      return me ? waitingOf(me) : [];
    },
    send,
  };
}
