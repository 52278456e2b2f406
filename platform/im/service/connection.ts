import { ChatError } from './chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import type {
  CallName,
  ClientFrame,
  ServiceCalls,
  ServiceEvent,
  ServiceFrame,
} from '@/platform/im/protocol';

type LineState = 'connecting' | 'signedIn' | 'ended';

export interface ConnectionOptions {
  address: string;
  WebSocket: typeof WebSocket;
  login: Omit<ServiceCalls['login']['request'], 'knownUpTo'>;
  /** `isGap`: more has changed meanwhile than the service will tell one by one. */
  onSignedIn(isGap: boolean): void;
  onLost(): void;
  onEvent(event: ServiceEvent): void;
  /** The service has refused the credentials; there will be no further try. */
  onRefused(error: ChatError): void;
}

interface PendingCall {
  frame: ClientFrame;
  isSent: boolean;
  resolve(result: unknown): void;
  reject(error: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

const CALL_PATIENCE = 10_000;
/** A line that leaves us without a word for so long while we wait for an answer is dead. */
const SILENCE = 8000;
/** The same once the device says that its network has changed. */
const DOUBTFUL_SILENCE = 1500;
/** So many bytes leave the device at once, whether anybody hears them or not. */
const AT_ONCE = 16_384;
const HEARTBEAT = 20_000;
const FIRST_PAUSE = 250;
const LONGEST_PAUSE = 5000;

/** Calls whose second run would do something else than the first: a lost answer ends them. */
const ONLY_ONCE: ReadonlySet<CallName> = new Set([
  'createGroup',
  'joinGroup',
  'quitGroup',
  'dismissGroup',
  'changeGroupOwner',
  'handleGroupApplication',
  'acceptFriend',
  'refuseFriend',
]);

export type Connection = ReturnType<typeof createConnection>;

/**
 * The line to the chat service. It comes back by itself and goes on where it broke: the service tells
 * what has changed since, and calls without an answer are made again in their order.
 */
export function createConnection(options: ConnectionOptions) {
  const calls = new Map<number, PendingCall>();
  let state: LineState = 'connecting';
  let socket: WebSocket | undefined;
  let lastID = 0;
  let knownUpTo: number | undefined;
  /** What this line has told; it counts only once everything missed before it is here. */
  let toldUpTo = 0;
  let hasCaughtUp = false;
  let failures = 0;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let silence: ReturnType<typeof setTimeout> | undefined;
  let heardAt = 0;
  let unsent = 0;
  let heartbeat: ReturnType<typeof setInterval> | undefined;

  const settle = (id: number) => {
    const call = calls.get(id);
    clearTimeout(call?.timer);
    calls.delete(id);
    return call;
  };

  const write = (frame: ClientFrame) => {
    socket?.send(JSON.stringify(frame));
    listen();
  };

  const listen = (patience = SILENCE) => {
    silence ??= setTimeout(() => {
      silence = undefined;
      // What we send may take long as well; the service can't answer before it has it.
      const left = socket?.bufferedAmount ?? 0;
      const isMoving = left < unsent && unsent > AT_ONCE;
      unsent = left;
      if (isMoving) listen();
      else dropLine();
    }, patience);
    unsent = socket?.bufferedAmount ?? 0;
  };

  const transmit = (call: PendingCall) => {
    call.isSent = true;
    write(call.frame);
  };

  /** What a dead line has swallowed may still arrive after it was called a failure, so ask first. */
  const transmitOnceHeard = (pending: PendingCall) => {
    const asked = socket;
    call('getProfiles', { userIDList: [] }).then(
      () => {
        const isWaiting = !pending.isSent && calls.has(pending.frame.id);
        if (isWaiting && socket === asked) transmit(pending);
      },
      () => undefined,
    );
  };

  /** Leaves the present socket, whatever its state, and plans the next try. */
  const dropLine = () => {
    const left = socket;
    if (!left) return;
    socket = undefined;
    left.onopen = left.onmessage = left.onclose = null;
    left.onerror = () => undefined;
    left.close();
    clearTimeout(silence);
    clearInterval(heartbeat);
    silence = undefined;
    if (state === 'ended') return;
    const wasSignedIn = state === 'signedIn';
    state = 'connecting';
    for (const [id, call] of calls) {
      if (!call.isSent) continue;
      call.isSent = false;
      if (ONLY_ONCE.has(call.frame.call)) settle(id)?.reject(offline());
    }
    const pause = Math.min(LONGEST_PAUSE, FIRST_PAUSE * 2 ** failures);
    failures += 1;
    // Spread, so that a restarted service does not meet everybody in the same instant.
    retry = setTimeout(connect, pause * (0.5 + Math.random() / 2));
    if (wasSignedIn) options.onLost();
  };

  const signedIn = ({ upTo, isGap }: ServiceCalls['login']['result']) => {
    const isFirst = knownUpTo === undefined;
    state = 'signedIn';
    failures = 0;
    toldUpTo = upTo;
    hasCaughtUp = false;
    const greeted = socket;
    // The missed events come before this answer. A line that breaks among them must tell them again.
    void call('getProfiles', { userIDList: [] }).then(
      () => {
        if (socket !== greeted) return;
        hasCaughtUp = true;
        knownUpTo = toldUpTo;
      },
      () => undefined,
    );
    heartbeat = setInterval(() => {
      void call('getProfiles', { userIDList: [] }).catch(() => undefined);
    }, HEARTBEAT);
    for (const waiting of [...calls.values()]) if (!waiting.isSent) transmit(waiting);
    options.onSignedIn(isGap && !isFirst);
  };

  const end = (error: ChatError) => {
    state = 'ended';
    clearTimeout(retry);
    dropLine();
    for (const id of [...calls.keys()]) settle(id)?.reject(error);
  };

  const receive = (frame: ServiceFrame, loginID: number) => {
    clearTimeout(silence);
    silence = undefined;
    heardAt = Date.now();
    if ('event' in frame) {
      toldUpTo = frame.upTo ?? toldUpTo;
      if (hasCaughtUp) knownUpTo = toldUpTo;
      if (frame.event.type === 'kicked') end(new ChatError(-1, frame.event.reason));
      options.onEvent(frame.event);
    } else if (frame.id === loginID) {
      if ('result' in frame) signedIn(frame.result as ServiceCalls['login']['result']);
      else {
        const refusal = new ChatError(frame.code, frame.message);
        end(refusal);
        options.onRefused(refusal);
      }
    } else if ('result' in frame) settle(frame.id)?.resolve(frame.result);
    else settle(frame.id)?.reject(new ChatError(frame.code, frame.message));
    const isWaiting = [...calls.values()].some((one) => one.isSent);
    if (socket && isWaiting) listen();
  };

  const connect = () => {
    clearTimeout(retry);
    const opened = new options.WebSocket(options.address);
    const loginID = ++lastID;
    socket = opened;
    listen();
    opened.onopen = () =>
      write({ id: loginID, call: 'login', request: { ...options.login, knownUpTo } });
    opened.onmessage = ({ data }) => receive(JSON.parse(String(data)) as ServiceFrame, loginID);
    opened.onclose = dropLine;
    // "close" follows each error.
    opened.onerror = () => undefined;
  };

  /** An answer may stand behind others: while the line brings something, it is on its way. */
  const giveUp = (id: number) => {
    const pending = calls.get(id);
    const quiet = Date.now() - heardAt;
    if (pending?.isSent && quiet < SILENCE) {
      pending.timer = setTimeout(() => giveUp(id), SILENCE - quiet);
    } else settle(id)?.reject(offline());
  };

  /** Waits for a line when there is none, but not for ever. */
  const call = <Name extends CallName>(
    name: Name,
    request: ServiceCalls[Name]['request'],
    patience = CALL_PATIENCE,
  ): Promise<ServiceCalls[Name]['result']> =>
    new Promise((resolve, reject) => {
      if (state === 'ended') return reject(new ChatError(-1, 'The session has ended'));
      const id = ++lastID;
      const pending: PendingCall = {
        // The name decides what the request is; the compiler can't follow that through a generic.
        frame: { id, call: name, request } as ClientFrame,
        isSent: false,
        resolve: resolve as (result: unknown) => void,
        reject,
        timer: setTimeout(() => giveUp(id), patience),
      };
      calls.set(id, pending);
      if (state !== 'signedIn') return;
      if (ONLY_ONCE.has(name)) transmitOnceHeard(pending);
      else transmit(pending);
    });

  /** The device is awake again: try at once, or find out whether the line has survived. */
  const wake = () => {
    if (state === 'signedIn') void call('getProfiles', { userIDList: [] }).catch(() => undefined);
    else if (state === 'connecting' && !socket) connect();
  };

  connect();
  return {
    call,
    /** Ends the calls that still wait for a line, where `isUnwanted` says so. */
    withdraw(isUnwanted: (frame: ClientFrame) => boolean) {
      for (const [id, { frame, isSent }] of [...calls]) {
        if (!isSent && isUnwanted(frame)) settle(id)?.reject(offline());
      }
    },
    isSignedIn: () => state === 'signedIn',
    wake,
    /** The device's network has come, gone or changed, which does not say whether it still carries us. */
    doubt() {
      if (state === 'signedIn') {
        clearTimeout(silence);
        silence = undefined;
        listen(DOUBTFUL_SILENCE);
      }
      wake();
    },
    close() {
      if (state === 'signedIn') write({ id: ++lastID, call: 'logout', request: null });
      end(new ChatError(-1, 'The session has ended'));
    },
  };
}

const offline = () => new ChatError(ERROR_CODE.OFFLINE, 'The chat service does not answer');
