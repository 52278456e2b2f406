import { withTimeout } from '@/foundation/flow/withTimeout';
import type { LiveRoomsAnswer } from './liveRooms.types';

/** A line that leaves a beat unanswered for so long is dead. */
const SILENCE_MS = 8000;
const BEAT_MS = 10_000;
const FIRST_PAUSE_MS = 250;
const LONGEST_PAUSE_MS = 5000;
/** Refusals of the credentials: another try would end the same way. */
const REFUSED = new Set([400, 401, 403, 70009, 70013, 70107]);

type Params = Record<string, unknown>;

interface LineOptions {
  address(): string;
  /** Everything that is no answer. */
  hear(news: unknown): void;
  /** Whether we are in a room to which a new line leads back. */
  isInRoom(): boolean;
  onSignedIn(data: unknown): void;
  /** The line is broken, and is being built again. */
  onLost(): void;
  /** How long the last beat took to come back. */
  onBeat(milliseconds: number): void;
}

interface Call {
  resolve(answer: LiveRoomsAnswer): void;
  reject(error: Error): void;
}

const isAnswer = (frame: object): frame is LiveRoomsAnswer & { id: number } => 'id' in frame;
const lost = () => new Error('The line to the live rooms is lost');

/** The line to the live rooms. It comes back by itself until somebody signs out. */
export function createLine({ address, hear, isInRoom, onSignedIn, onLost, onBeat }: LineOptions) {
  const calls = new Map<number, Call>();
  let credentials: Params | undefined;
  let socket: WebSocket | undefined;
  /** Completes once somebody is signed in on this socket. */
  let greeting: Promise<LiveRoomsAnswer> = Promise.reject(lost());
  greeting.catch(() => undefined);
  let lastID = 0;
  let failures = 0;
  let isIn = false;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let beat: ReturnType<typeof setInterval> | undefined;

  const ask = (on: WebSocket, api: string, params: Params): Promise<LiveRoomsAnswer> =>
    new Promise((resolve, reject) => {
      lastID += 1;
      calls.set(lastID, { resolve, reject });
      on.send(JSON.stringify({ id: lastID, api, params }));
    });

  const drop = () => {
    const left = socket;
    socket = undefined;
    clearInterval(beat);
    if (left) left.onopen = left.onmessage = left.onclose = null;
    left?.close();
    for (const call of calls.values()) call.reject(lost());
    calls.clear();
    const wasIn = isIn;
    isIn = false;
    if (!credentials) return;
    if (wasIn) onLost();
    const pause = Math.min(LONGEST_PAUSE_MS, FIRST_PAUSE_MS * 2 ** failures);
    failures += 1;
    retry = setTimeout(connect, pause * (0.5 + Math.random() / 2));
  };

  async function checkBeat(on: WebSocket): Promise<void> {
    const since = Date.now();
    try {
      await withTimeout(ask(on, 'beat', {}), SILENCE_MS);
      onBeat(Date.now() - since);
    } catch {
      if (on === socket) drop();
    }
  }

  async function greet(on: WebSocket): Promise<LiveRoomsAnswer> {
    const answer = await ask(on, 'login', { ...credentials, isReturn: isInRoom() });
    if (answer.code !== 0) {
      if (REFUSED.has(answer.code)) credentials = undefined;
      drop();
      return answer;
    }
    failures = 0;
    beat = setInterval(() => void checkBeat(on), BEAT_MS);
    void checkBeat(on);
    isIn = true;
    onSignedIn(answer.data);
    return answer;
  }

  function connect() {
    clearTimeout(retry);
    const opened = new WebSocket(address());
    socket = opened;
    greeting = new Promise((resolve, reject) => {
      opened.onopen = () => greet(opened).then(resolve, reject);
      opened.onclose = () => {
        reject(lost());
        drop();
      };
    });
    greeting.catch(() => undefined);
    opened.onmessage = ({ data }) => {
      const frame: unknown = JSON.parse(String(data));
      if (!(frame instanceof Object)) return;
      if (!isAnswer(frame)) return hear(frame);
      calls.get(frame.id)?.resolve(frame);
      calls.delete(frame.id);
    };
    // "close" follows each error.
    opened.onerror = () => undefined;
  }

  const close = () => {
    // The others need not wait for somebody who won't come back.
    if (isIn) socket?.send(JSON.stringify({ id: 0, api: 'leaveLive' }));
    credentials = undefined;
    clearTimeout(retry);
    drop();
  };

  return {
    login(params: Params): Promise<LiveRoomsAnswer> {
      close();
      credentials = params;
      failures = 0;
      connect();
      return greeting;
    },
    /** Fails at once where there is no line: whoever asks can tell and try again. */
    async call(api: string, params: Params): Promise<LiveRoomsAnswer> {
      await greeting;
      if (!socket) throw lost();
      return ask(socket, api, params);
    },
    close,
  };
}
