import {
  IDEMPOTENT_CALLS,
  type CallName,
  type ClientFrame,
  type ServiceCalls,
  type ServiceEvent,
  type ServiceFrame,
} from '@/platform/im/protocol';
import { createReconnectingSocket } from '@/platform/streams/reconnectingSocket';
import { ChatError } from './chatError';

type Login = ServiceCalls['login'];
type EventFrame = Extract<ServiceFrame, { event: unknown }>;

export interface ConnectionOptions {
  address: string;
  WebSocket: typeof WebSocket;
  login: Omit<Login['request'], 'knownUpTo'>;
  /** The device knows that it has no network. */
  isOffline(): boolean;
  /** `isGap`: more has changed meanwhile than the service will tell one by one. */
  onSignedIn(isGap: boolean): void;
  onLost(): void;
  onEvent(event: ServiceEvent): void;
  /** The service has refused the credentials; there will be no further try. */
  onRefused(error: ChatError): void;
}

/** Long enough for a service on this very device, which needs no network. */
const OFFLINE_PATIENCE = 2000;

/** The socket to the chat service, which tells what has changed while it was broken. */
export function createConnection(options: ConnectionOptions) {
  let knownUpTo: number | undefined;
  /** The newest change this connection has delivered; it counts only once all missed ones are here. */
  let deliveredUpTo = 0;
  let hasCaughtUp = false;

  const socket = createReconnectingSocket({
    address: () => options.address,
    WebSocket: options.WebSocket,
    greeting: () => ({ ...options.login, knownUpTo }),
    failure: (code, message) => new ChatError(code, message),
    onRefused: options.onRefused,
    onLost: options.onLost,
    onSignedIn(result) {
      const { upTo, isGap } = result as Login['result'];
      const isFirst = knownUpTo === undefined;
      deliveredUpTo = upTo;
      hasCaughtUp = false;
      options.onSignedIn(isGap && !isFirst);
    },
    // A socket that breaks among the missed events must tell them again.
    onBeat() {
      hasCaughtUp = true;
      knownUpTo = deliveredUpTo;
    },
    onPush(news) {
      const { event, upTo } = news as EventFrame;
      deliveredUpTo = upTo ?? deliveredUpTo;
      if (hasCaughtUp) knownUpTo = deliveredUpTo;
      if (event.type === 'kicked') socket.end(new ChatError(-1, event.reason));
      options.onEvent(event);
    },
  });

  return {
    ...socket,
    async call<Name extends CallName>(
      name: Name,
      request: ServiceCalls[Name]['request'],
      patience?: number,
    ): Promise<ServiceCalls[Name]['result']> {
      const isChange = !IDEMPOTENT_CALLS.has(name);
      // Messages wait for a network; other changes fail soon without one.
      if (isChange && options.isOffline()) patience ??= socket.isSignedIn() ? OFFLINE_PATIENCE : 0;
      const result = await socket.call(name, request, { patience, isChange });
      return result as ServiceCalls[Name]['result'];
    },
    withdraw: (isUnwanted: (frame: ClientFrame) => boolean) =>
      socket.withdraw((frame) => isUnwanted(frame as ClientFrame)),
  };
}
