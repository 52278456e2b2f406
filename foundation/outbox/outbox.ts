import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { listOf, readAs, type Schema } from '@/foundation/schemas/schemas';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import { registerSessionObserver } from '@/foundation/session/sessionObservers';
import type { AccountRecordName } from '@/foundation/storage/recordNames';
import { accountRecord, accountsWith, jsonRecord } from '@/foundation/storage/storedRecord';
import { onForeground } from '@/platform/device/appState';
import { onNetworkChange } from '@/platform/device/network';

export interface OutboxRules<Item extends object, Answer = void> {
  record: AccountRecordName;
  /** The name of the list in the stored record. */
  listName?: string;
  item: Schema<Item>;
  keyOf(item: Item): string;
  /** Items that aren't ready are kept, but not sent before they change. */
  isReady?(item: Item): boolean;
  /**
   * Sends an item; resolves once its receiver has it. It may run again for the same item, also after a restart, so the
   * receiver has to recognise the item by its key. It must come to an end, since the others wait for it. `isHere` turns
   * false with the session.
   */
  send(item: Item, isHere: () => boolean): Promise<Answer>;
  /** Whether a later try can end differently. */
  isPassing?(error: unknown): boolean;
  /** Tells the user that an item was refused for good; it is dropped then. */
  onRefused?(item: Item, error: unknown): void;
  /** After something has come or gone. */
  onChange?(): void;
}

export interface Outbox<Item, Answer = void> {
  /**
   * Resolves once the item is on the device: from then on it isn't lost. Sending goes on behind it. One with the
   * same key takes the place of the one before. Fails when it can't be kept.
   */
  put(item: Item, owner?: string): Promise<void>;
  /**
   * As `put`, but waits for the first try: returns its answer, or fails with its reason while further tries go on in
   * the background. Fails with `PermanentlyRefusedError` when the item was refused for good. An item that can't be
   * stored is sent all the same.
   */
  deliver(item: Item, owner?: string): Promise<Answer>;
  /** Changes what waits, in one step; what becomes undefined is dropped. */
  change(next: (item: Item) => Item | undefined, owner?: string): Promise<void>;
  /**
   * The waiting items, the oldest first. Fails when the device can't be read, so that stored items don't count as
   * missing.
   */
  waiting(): Promise<Item[]>;
  /** As `waiting`, of everybody who has used this device. */
  waitingOfAll(): Promise<Item[]>;
  /** Sends all waiting items, one after another. */
  send(): Promise<void>;
}

/** After these failures a later try can succeed, whatever is sent. */
const PASSING = new Set([
  'offline',
  'timeout',
  'incomplete',
  'tooOften',
  'serverFailed',
  'signedOut',
  'accountDenied',
  'notBegun',
  'resultUnknown',
  'nodeTimeout',
  'nodeFailed',
  'noNode',
]);
export const isWorthAnotherTry = (error: unknown): boolean =>
  PASSING.has(errorReason(error) ?? 'offline');

/** The item was refused for good, and `onRefused` has told the user. */
export class PermanentlyRefusedError extends AppError<'turnedDown'> {
  override name = 'PermanentlyRefusedError';
  constructor(cause: unknown) {
    super('turnedDown', undefined, String(cause));
  }
}

const FIRST_WAIT_MS = 3000;
const LONGEST_WAIT_MS = 300_000;

/**
 * Sends items that must not get lost: they stay on the device until they are accepted, also after restarts. Belongs
 * into a module that its folder loads at the start, so that items of earlier runs are sent, too.
 */
export function createOutbox<Item extends object, Answer = void>(
  rules: OutboxRules<Item, Answer>,
): Outbox<Item, Answer> {
  const { keyOf, listName = 'items', isReady = () => true, isPassing = isWorthAnotherTry } = rules;
  const items = listOf(rules.item);
  const recordOf = accountRecord(
    rules.record,
    jsonRecord<Record<string, Item[]>>((stored) => ({
      [listName]: readAs(items, stored[listName]) ?? [],
    })),
  );
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wait = FIRST_WAIT_MS;

  async function change(me: string, next: (all: Item[]) => Item[]): Promise<void> {
    await recordOf(me).update((known) => {
      const kept = next(known?.[listName] ?? []);
      return kept.length > 0 ? { [listName]: kept } : undefined;
    });
    rules.onChange?.();
  }
  const waitingOf = async (me: string) => (await recordOf(me).load())?.[listName] ?? [];

  const warn = (error: unknown) => console.warn(`[outbox] ${rules.record}:`, String(error));

  /** Sends an item; simultaneous callers share one try. Fails with the reason why it wasn't taken. */
  const deliverItem = singleFlight(
    async (me: string, item: Item, isHere: () => boolean): Promise<Answer> => {
      const sentForm = JSON.stringify(item);
      // Drops the sent item, and earlier forms of it that weren't ready. A newer form still has to be sent.
      const isLeft = (one: Item) =>
        JSON.stringify(one) !== sentForm && (isReady(one) || keyOf(one) !== keyOf(item));
      const drop = () => change(me, (all) => all.filter(isLeft)).catch(warn);
      let answer: Answer;
      try {
        answer = await rules.send(item, isHere);
      } catch (error) {
        // After a sign-out nobody would see the refusal: the item is tried again in the next session.
        if (isHere() && !isPassing(error)) {
          rules.onRefused?.(item, error);
          await drop();
          throw new PermanentlyRefusedError(error);
        }
        throw error;
      }
      await drop();
      return answer;
    },
    (me, item) => `${me} ${JSON.stringify(item)}`,
  );

  /** Sends each item once, also those that are added meanwhile. False when some have to be tried again. */
  async function sendAll(me: string, isHere: () => boolean): Promise<boolean> {
    const tried = new Set<string>();
    const ready = async () => (await waitingOf(me)).filter(isReady);
    const next = async () => (await ready()).find((item) => !tried.has(JSON.stringify(item)));
    for (let item = await next(); item && isHere(); item = await next()) {
      tried.add(JSON.stringify(item));
      // A failed item stays in the outbox, unless it was refused, and doesn't stop the others.
      await deliverItem(me, item, isHere).catch(() => undefined);
    }
    return (await ready()).length === 0;
  }

  async function tryAll(me: string): Promise<void> {
    if (myId() !== me) return;
    const isHere = whileSignedIn();
    const isDone = await sendAll(me, isHere).catch((error: unknown) => {
      warn(error);
      return false;
    });
    if (!isHere()) return;
    clearTimeout(timer);
    if (!isDone) timer = setTimeout(() => void send(), wait);
    wait = isDone ? FIRST_WAIT_MS : Math.min(wait * 2, LONGEST_WAIT_MS);
  }

  const running = new Map<string, Promise<void>>();
  const asked = new Set<string>();

  /** Runs once more if asked meanwhile, since an item may have been added that it had already passed. */
  async function run(me: string): Promise<void> {
    while (asked.delete(me)) await tryAll(me);
    running.delete(me);
  }

  async function send(): Promise<void> {
    const me = myId();
    if (!me) return;
    asked.add(me);
    if (!running.has(me)) running.set(me, run(me));
    await running.get(me);
  }

  registerSessionObserver(() => void send());
  onForeground(() => void send());
  onNetworkChange(() => void send());

  function read(item: Item): Item {
    const kept = readAs(rules.item, item);
    if (!kept) throw new AppError('incomplete', undefined, `${rules.record} can't keep this`);
    return kept;
  }
  const keep = (owner: string, kept: Item) =>
    change(owner, (all) => [...all.filter((one) => keyOf(one) !== keyOf(kept)), kept]);

  return {
    async put(item, owner = myId()) {
      if (!owner) throw new AppError('signedOut');
      await keep(owner, read(item));
      void send();
    },
    async deliver(item, owner = myId()) {
      if (!owner) throw new AppError('signedOut');
      const kept = read(item);
      await keep(owner, kept).catch(warn);
      if (myId() !== owner) throw new AppError('signedOut');
      return deliverItem(owner, kept, whileSignedIn()).finally(() => void send());
    },
    async change(next, owner = myId()) {
      if (!owner) throw new AppError('signedOut');
      await change(owner, (all) => all.flatMap((one) => next(one) ?? []));
      void send();
    },
    async waiting() {
      const me = myId();
      return me ? waitingOf(me) : [];
    },
    waitingOfAll: async () =>
      (await Promise.all((await accountsWith(rules.record)).map(waitingOf))).flat(),
    send,
  };
}
