import type { Server } from 'node:http';
import { WebSocketServer, type WebSocket } from 'ws';
import { z } from 'zod';
import { isOwnName } from '@/local/api/ownNames';
import type { CallName, ServiceCalls, ServiceFrame } from '@/platform/im/protocol';
import { ImError, REFUSAL, refuse } from './imError';
import { requests } from './requests';

const MAX_FRAME = 4 * 1024 * 1024;
/** A phone that is silently gone is noticed after two of these. */
const HEARTBEAT_MS = 20_000;
/** How long somebody may stay who does not say who they are. */
const STRANGER_MS = 15_000;

export type Login = ServiceCalls['login'];

interface DoorOptions {
  /** Who speaks on this socket, if anybody. */
  userOf(socket: WebSocket): string | undefined;
  /**
   * Signs somebody in. `begin` runs when the answer is on its way; a session that has ended meanwhile
   * gets no answer, only its end.
   */
  login(
    socket: WebSocket,
    request: Login['request'],
  ): { result: Login['result']; begin(): void } | undefined;
  logout(socket: WebSocket): void;
  answer(user: string, call: CallName, request: unknown): ServiceCalls[CallName]['result'];
}

const frameForm = z.object({
  id: z.number().int(),
  call: z
    .string()
    .refine((call): call is CallName => Object.hasOwn(requests, call), 'There is no such call'),
  request: z.unknown().optional(),
});

function refusalOf(error: unknown): { code: number; message: string } {
  if (error instanceof ImError) return { code: error.code, message: error.message };
  if (error instanceof z.ZodError) {
    const [issue] = error.issues;
    const message = `${issue?.path.join('.') ?? ''}: ${issue?.message ?? 'not understood'}`;
    return { code: REFUSAL.badRequest, message };
  }
  if (error instanceof SyntaxError) return { code: REFUSAL.badRequest, message: 'Not understood' };
  console.error('[im]', error);
  return { code: REFUSAL.failed, message: 'The chat service failed' };
}

/** Takes what phones send over their WebSockets at "/im", and answers it. */
export function createDoor(options: DoorOptions) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_FRAME });
  const alive = new WeakSet<WebSocket>();
  const heartbeat = setInterval(() => {
    for (const socket of sockets.clients) {
      if (!alive.has(socket)) socket.terminate();
      alive.delete(socket);
      socket.ping();
    }
  }, HEARTBEAT_MS);
  heartbeat.unref();

  const take = (socket: WebSocket, text: string) => {
    const send = (frame: ServiceFrame) => socket.send(JSON.stringify(frame));
    let id = 0;
    try {
      const frame: unknown = JSON.parse(text);
      if (frame instanceof Object && 'id' in frame && typeof frame.id === 'number') id = frame.id;
      const { call, request: given } = frameForm.parse(frame);
      const request = requests[call].parse(given ?? null);
      if (call === 'login') {
        // The form of this very call has just been checked.
        const session = options.login(socket, request as Login['request']);
        if (!session) return;
        send({ id, result: session.result });
        session.begin();
      } else if (call === 'logout') {
        options.logout(socket);
        send({ id, result: null });
      } else {
        const user = options.userOf(socket) ?? refuse('notSignedIn', 'Sign in first');
        send({ id, result: options.answer(user, call, request) });
      }
    } catch (error) {
      send({ id, ...refusalOf(error) });
    }
  };

  sockets.on('connection', (socket) => {
    alive.add(socket);
    const patience = setTimeout(() => {
      if (!options.userOf(socket)) socket.terminate();
    }, STRANGER_MS);
    socket.on('close', () => clearTimeout(patience));
    socket.on('pong', () => alive.add(socket));
    socket.on('error', () => socket.terminate());
    socket.on('message', (data) => {
      alive.add(socket);
      take(socket, String(data));
    });
  });

  return {
    attach(server: Server) {
      server.on('upgrade', (request, socket, head) => {
        if (!isOwnName(request.headers.host)) return void socket.destroy();
        if (request.url?.split('?')[0] !== '/im') {
          // Another listener may know what it is for.
          if (server.listenerCount('upgrade') === 1) socket.destroy();
          return;
        }
        sockets.handleUpgrade(request, socket, head, (opened) =>
          sockets.emit('connection', opened, request),
        );
      });
    },
    async close() {
      clearInterval(heartbeat);
      for (const socket of sockets.clients) socket.terminate();
      await new Promise<void>((resolve) => sockets.close(() => resolve()));
    },
  };
}
