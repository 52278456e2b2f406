import { LINE_CODE, type AnswerFrame, type QuestionFrame, type Welcome } from './frames';

interface SocketOptions<Failure extends Error> {
  address(): string;
  /** The first message on each new connection. */
  greeting(): object;
  onSignedIn(result: unknown): void;
  /** The connection is lost, and is being restored. */
  onLost(): void;
  /** The service has refused the greeting, and the connection isn't tried again. */
  onRefused(error: Failure): void;
  /** Makes the error that callers get. */
  failure(code: number, message: string): Failure;
  /** Called for every event, which is any message but an answer. */
  onPush(news: object): void;
  /** The interval of heartbeats on a quiet connection. */
  beatMs?: number;
  /** The connection works, and has delivered all earlier messages; called with the time that the answer took. */
  onBeat?(milliseconds: number): void;
  WebSocket?: typeof WebSocket;
}

interface CallOptions {
  /** In milliseconds. */
  patience?: number;
  /** For calls that would do something else the second time: a lost answer ends them. */
  isOnlyOnce?: boolean;
  /**
   * Marks a change, which must be made only once. It is sent only on a connection that has just answered, and then
   * waits for the service's answer, even without a connection. It is repeated only to a service that knows its key.
   */
  isChange?: boolean;
  /** Once it aborts, the call has failed, and isn't sent on a later connection. */
  signal?: AbortSignal;
}

interface PendingCall extends CallOptions {
  frame: QuestionFrame;
  /** Sent on the present connection. */
  isSent: boolean;
  /** The change was sent, on this connection or an earlier one. */
  mayBeMade: boolean;
  resolve(result: unknown): void;
  reject(error: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

const CALL_PATIENCE = 10_000;
/**
 * A connection on which nothing comes for so long, while an answer is due, counts as dead, unless it is known to be
 * slow.
 */
const SILENCE = 8000;
/** The same on the slowest connection. */
const LONGEST_SILENCE = 32_000;
/** The same once the device says that its network has changed. */
const DOUBTFUL_SILENCE = 1500;
/** Up to this many bytes leave the device at once, even on a dead connection, so they prove nothing. */
const AT_ONCE = 16_384;
const BEAT = 20_000;
const FIRST_PAUSE = 250;
const LONGEST_PAUSE = 5000;

/** A connection to a service. It reconnects by itself and repeats calls without an answer, in their order. */
export function createReconnectingSocket<Failure extends Error>(options: SocketOptions<Failure>) {
  const { failure } = options;
  const calls = new Map<number, PendingCall>();
  const run = Date.now().toString(36) + Math.random().toString(36).slice(2);
  let state: 'connecting' | 'signedIn' | 'ended' = 'connecting';
  let socket: WebSocket | undefined;
  let lastID = 0;
  let failures = 0;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let silence: ReturnType<typeof setTimeout> | undefined;
  /** Twice the time that the last answer took; doubled after each attempt to connect that gets none. */
  let longestWait = SILENCE;
  let heardAt = 0;
  let unsent = 0;
  let keepsKeys = false;
  let heartbeat: ReturnType<typeof setInterval> | undefined;

  const offline = () => failure(LINE_CODE.offline, 'The service does not answer');
  const unconfirmed = () => failure(LINE_CODE.unconfirmed, 'Nobody knows whether this was done');
  const ended = () => failure(LINE_CODE.sessionEnded, 'The session has ended');
  const settle = (id: number) => {
    const call = calls.get(id);
    clearTimeout(call?.timer);
    calls.delete(id);
    return call;
  };

  const write = (frame: QuestionFrame) => {
    socket?.send(JSON.stringify(frame));
    listen();
  };

  const waitUpTo = (ms: number) => {
    longestWait = Math.min(LONGEST_SILENCE, Math.max(SILENCE, ms));
  };

  const listen = (patience = longestWait) => {
    silence ??= setTimeout(() => {
      silence = undefined;
      // While a large message is still being sent, the service can't have answered.
      const left = socket?.bufferedAmount ?? 0;
      const isMoving = left < unsent && unsent > AT_ONCE;
      unsent = left;
      if (isMoving) return listen();
      if (state === 'connecting') waitUpTo(2 * longestWait);
      dropConnection();
    }, patience);
    unsent = socket?.bufferedAmount ?? 0;
  };

  const transmit = (call: PendingCall) => {
    call.isSent = true;
    if (call.isChange) {
      clearTimeout(call.timer);
      call.mayBeMade = true;
    }
    write(call.frame);
  };

  /** A dead connection may still deliver what is sent on it, so a heartbeat tries it before a change is sent. */
  const askAndTransmit = async (change: PendingCall) => {
    const tried = socket;
    change.isSent = true;
    await call('beat', null, { isOnlyOnce: true });
    if (socket === tried && calls.has(change.frame.id)) transmit(change);
  };

  /** The present service and the next one may each make a repeated change, so changes that were sent fail here. */
  const giveUpMadeChanges = () => {
    if (keepsKeys) return;
    for (const [id, { mayBeMade }] of calls) if (mayBeMade) settle(id)?.reject(unconfirmed());
  };

  /** Stops listening to the present socket, which stays open. */
  const leaveSocket = () => {
    const left = socket;
    if (!left) return undefined;
    socket = undefined;
    left.onopen = left.onmessage = left.onclose = null;
    left.onerror = () => undefined;
    clearTimeout(silence);
    clearInterval(heartbeat);
    silence = undefined;
    return left;
  };

  /** Closes the present socket, whatever its state, and plans the next try. */
  const dropConnection = () => {
    const left = leaveSocket();
    left?.close();
    if (!left || state === 'ended') return;
    const wasSignedIn = state === 'signedIn';
    state = 'connecting';
    for (const [id, call] of calls) {
      if (!call.isSent) continue;
      call.isSent = false;
      if (call.isOnlyOnce) settle(id)?.reject(offline());
    }
    giveUpMadeChanges();
    const pause = Math.min(LONGEST_PAUSE, FIRST_PAUSE * 2 ** failures);
    failures += 1;
    // Spread, so that a restarted service does not meet everybody in the same instant.
    retry = setTimeout(connect, pause * (0.5 + Math.random() / 2));
    if (wasSignedIn) options.onLost();
  };

  /** A heartbeat is sent only once: one lost with an old connection says nothing about the next. */
  const beat = () => {
    const since = Date.now();
    void call('beat', null, { isOnlyOnce: true }).then(
      () => {
        waitUpTo(2 * (Date.now() - since));
        options.onBeat?.(Date.now() - since);
      },
      () => undefined,
    );
  };

  const signedIn = (result: unknown) => {
    state = 'signedIn';
    failures = 0;
    keepsKeys = (result as Welcome | null)?.keepsKeys === true;
    giveUpMadeChanges();
    heartbeat = setInterval(beat, options.beatMs ?? BEAT);
    beat();
    // The connection has just answered, so all waiting calls are sent in their order, changes too.
    for (const waiting of [...calls.values()]) if (!waiting.isSent) transmit(waiting);
    options.onSignedIn(result);
  };

  /** A service may drop what it hasn't handled when a socket closes, so this waits for the answer to the farewell. */
  const closeOnceAnswered = (farewellID: number) => {
    const left = leaveSocket();
    if (!left) return;
    const patience = setTimeout(() => left.close(), longestWait);
    left.onclose = () => clearTimeout(patience);
    left.onmessage = ({ data }) => {
      if ((JSON.parse(String(data)) as { id?: number }).id === farewellID) left.close();
    };
  };

  const end = (error = ended()) => {
    state = 'ended';
    clearTimeout(retry);
    dropConnection();
    for (const [id, { mayBeMade }] of calls) settle(id)?.reject(mayBeMade ? unconfirmed() : error);
  };

  const receiveGreeting = (frame: AnswerFrame) => {
    if ('result' in frame) return signedIn(frame.result);
    if (frame.code === LINE_CODE.failed) return dropConnection();
    const refusal = failure(frame.code, frame.message);
    end(refusal);
    options.onRefused(refusal);
  };

  const receive = (frame: AnswerFrame | object, greetingID: number) => {
    clearTimeout(silence);
    silence = undefined;
    heardAt = Date.now();
    if (!('id' in frame)) options.onPush(frame);
    else if (frame.id === greetingID) receiveGreeting(frame);
    else if ('result' in frame) settle(frame.id)?.resolve(frame.result);
    else settle(frame.id)?.reject(failure(frame.code, frame.message));
    const isWaiting = [...calls.values()].some((one) => one.isSent);
    if (socket && isWaiting) listen();
  };

  const connect = () => {
    clearTimeout(retry);
    const opened = new (options.WebSocket ?? WebSocket)(options.address());
    const greetingID = ++lastID;
    socket = opened;
    listen();
    opened.onopen = () => {
      // An opened connection is a sign of life, too.
      clearTimeout(silence);
      silence = undefined;
      write({ id: greetingID, call: 'login', request: options.greeting() });
    };
    opened.onmessage = ({ data }) =>
      receive(JSON.parse(String(data)) as AnswerFrame | object, greetingID);
    opened.onclose = dropConnection;
    // "close" follows each error.
    opened.onerror = () => undefined;
  };

  /** An answer may stand behind others: while data comes in, it may still arrive. */
  const giveUp = (id: number) => {
    const pending = calls.get(id);
    const quiet = Date.now() - heardAt;
    if (pending?.isSent && quiet < longestWait) {
      pending.timer = setTimeout(() => giveUp(id), longestWait - quiet);
    } else settle(id)?.reject(offline());
  };

  /** Calls the service. Waits for a connection when there is none, but not for ever. */
  const call = (
    name: string,
    request: unknown,
    { patience = CALL_PATIENCE, isOnlyOnce, isChange, signal }: CallOptions = {},
  ): Promise<unknown> =>
    new Promise((resolve, reject) => {
      if (state === 'ended') return reject(ended());
      const id = ++lastID;
      const frame = { id, call: name, request, ...(isChange && { key: `${run}-${id}` }) };
      const timer = setTimeout(() => giveUp(id), patience);
      const standing = { isSent: false, mayBeMade: false };
      const pending = { frame, isOnlyOnce, isChange, ...standing, resolve, reject, timer };
      calls.set(id, pending);
      signal?.addEventListener('abort', () => settle(id)?.reject(offline()));
      if (state !== 'signedIn') return;
      if (!isChange) transmit(pending);
      // If the connection doesn't answer, it is closed and the next one is tried.
      else askAndTransmit(pending).catch(() => undefined);
    });

  /** The device is awake again: connects at once, or checks whether the connection still works. */
  const wake = () => {
    if (state === 'signedIn') beat();
    else if (state === 'connecting' && !socket) connect();
  };

  connect();
  return {
    call,
    /** Ends the waiting calls for which `isUnwanted` returns true. */
    withdraw(isUnwanted: (frame: QuestionFrame) => boolean) {
      for (const [id, { frame, isSent }] of [...calls]) {
        if (!isSent && isUnwanted(frame)) settle(id)?.reject(offline());
      }
    },
    isSignedIn: () => state === 'signedIn',
    wake,
    /** The device's network has come, gone or changed, which does not say whether it still carries us. */
    checkConnection() {
      const isSignedIn = state === 'signedIn';
      // Another network may be quicker than the one that was waited for.
      if (isSignedIn || (socket && longestWait > SILENCE)) {
        clearTimeout(silence);
        silence = undefined;
        waitUpTo(SILENCE);
        listen(isSignedIn ? DOUBTFUL_SILENCE : SILENCE);
      }
      wake();
    },
    /** The service has ended the session. */
    end,
    close() {
      if (state === 'signedIn') {
        // Changes go ahead of the farewell, though the line has yet to prove that it is alive.
        for (const change of [...calls.values()]) {
          if (change.isChange && !change.mayBeMade) transmit(change);
        }
        write({ id: ++lastID, call: 'logout', request: null });
        closeOnceAnswered(lastID);
      }
      end();
    },
  };
}
