import { TimeoutError } from '@/foundation/flow/withTimeout';
import { createReconnectingSocket } from '@/platform/streams/reconnectingSocket';
import type { NativeLiveApiResponse } from './liveRooms.types';

type Params = Record<string, unknown>;

interface ConnectionOptions {
  address(): string;
  /** Everything that is no answer. */
  onPush(news: unknown): void;
  /** Whether we are in a room to which a new socket leads back. */
  isInRoom(): boolean;
  onSignedIn(data: unknown): void;
  /** The connection is lost, and is being restored. */
  onLost(): void;
  /** How long the last beat took to come back. */
  onBeat(milliseconds: number): void;
}

/** Heartbeats also measure how good the connection is. */
const HEARTBEAT_INTERVAL_MS = 10_000;

/** Calls that would count twice if repeated: none of them is sent after it was reported as failed. */
const COUNTED = new Set(['sendGift', 'sendTextMessage', 'sendCustomMessage']);

class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/** The connection to the live rooms, from the sign-in to the sign-out. */
export function createConnection({ isInRoom, ...options }: ConnectionOptions) {
  let socket: ReturnType<typeof createReconnectingSocket<Refusal>> | undefined;
  let greeting: Params = {};
  const close = () => {
    socket?.close();
    socket = undefined;
  };

  return {
    /** Completes once the rooms have answered, however long there is no socket. */
    login(credentials: Params): Promise<NativeLiveApiResponse> {
      close();
      greeting = credentials;
      return new Promise((resolve) => {
        socket = createReconnectingSocket({
          ...options,
          beatMs: HEARTBEAT_INTERVAL_MS,
          greeting: () => ({ ...greeting, isReturn: isInRoom() }),
          failure: (code, message) => new Refusal(code, message),
          onSignedIn(data) {
            options.onSignedIn(data);
            resolve({ code: 0, message: 'ok', data });
          },
          onRefused: ({ code, message }) => resolve({ code, message }),
        });
      });
    },
    /** The language of refusals, on later connections too. */
    speak: (language: 'en' | 'zh') => void (greeting = { ...greeting, language }),
    /** Fails when the rooms don't answer. A call that still waits when `signal` aborts is never sent. */
    async call(api: string, params: Params, signal?: AbortSignal): Promise<NativeLiveApiResponse> {
      if (!socket) throw new TimeoutError('Nobody is signed in to the live rooms');
      try {
        const isChange = COUNTED.has(api);
        const data = await socket.call(api, params, {
          ...{ isChange, isOnlyOnce: !isChange, signal },
        });
        return { code: 0, message: 'ok', data };
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        if (error.code < 0) throw new TimeoutError(error.message);
        return { code: error.code, message: error.message };
      }
    },
    wake: () => socket?.wake(),
    checkConnection: () => socket?.checkConnection(),
    close,
  };
}
