import type { Server } from 'node:http';
import { WebSocketServer, type WebSocket } from 'ws';
import { z } from 'zod';
import { isQuickToRead } from '@/local/api/json';
import { takeLines } from '@/local/api/upgrades';
import { isDiskFull } from '@/local/store/database';
import type { CallName, ServiceCalls, ServiceFrame } from '@/platform/im/protocol';
import { ImError, REFUSAL, refuse } from '@/local/im/imError';
import { requests } from './requests';

const MAX_FRAME = 4 * 1024 * 1024;
/** A phone that is silently gone is noticed after two of these. */
const HEARTBEAT_MS = 20_000;
/** How long somebody may stay who does not say who they are. */
const STRANGER_MS = 15_000;

/** More than any of the app's own questions; merged histories with their messages are the largest. */
const LARGEST_QUESTION = 1024 * 1024;
/** What somebody may say who is not signed in. */
const LARGEST_GREETING = 4096;
/** So many questions of one phone are answered before the others get their turn. */
const AT_ONCE = 4;
const TURN_MS = 4;
const LONG_MS = 100;
const MOST_WAITING = 500;
/** Characters. */
const LARGEST_WAITING = 4 * 1024 * 1024;
/** Bytes of answers that a phone has not read yet. */
const MOST_UNREAD = 8 * 1024 * 1024;
const UNREAD_PAUSE_MS = 50;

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
  /** `size` of the question in bytes. */
  answer(
    user: string,
    call: CallName,
    request: unknown,
    size: number,
  ): ServiceCalls[CallName]['result'];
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
  if (isDiskFull(error)) {
    return { code: REFUSAL.failed, message: 'The disk of the chat service is full' };
  }
  console.error('[im]', error);
  return { code: REFUSAL.failed, message: 'The chat service failed' };
}

/**
 * Takes what a phone says a little at a time, so that a flood from one holds up nobody else. Who does not
 * read the answers gets no more of them: they would fill the memory.
 */
function inTurns(socket: WebSocket, take: (socket: WebSocket, text: string) => void) {
  let waiting: string[] = [];
  let size = 0;
  let taken = 0;
  let turnEnds = 0;
  let isPlanned = false;

  const mayGoOn = () => taken < AT_ONCE && (taken === 0 || performance.now() < turnEnds);
  const isReading = () => socket.bufferedAmount < MOST_UNREAD;
  const go = () => {
    const began = performance.now();
    while (waiting.length > 0 && mayGoOn() && isReading()) {
      if (taken === 0) turnEnds = began + TURN_MS;
      const text = waiting.shift() ?? '';
      taken += 1;
      size -= text.length;
      take(socket, text);
    }
    if (socket.isPaused && waiting.length < AT_ONCE) socket.resume();
    if (isPlanned || (taken === 0 && waiting.length === 0)) return;
    isPlanned = true;
    const used = performance.now() - began;
    // Whoever has kept all others waiting, as by a long search, leaves them twice that time.
    if (used > LONG_MS) setTimeout(beginTurn, 2 * used);
    else if (isReading()) setImmediate(beginTurn);
    else setTimeout(beginTurn, UNREAD_PAUSE_MS);
  };
  const beginTurn = () => {
    isPlanned = false;
    taken = 0;
    go();
  };
  socket.once('close', () => (waiting = []));
  return (text: string) => {
    waiting.push(text);
    size += text.length;
    go();
    if (waiting.length > MOST_WAITING || size > LARGEST_WAITING) socket.pause();
  };
}

/** Takes what phones send over their WebSockets at "/im", and answers it. */
export function createDoor(options: DoorOptions) {
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: MAX_FRAME,
    // Lists shrink to a tenth, which decides on a slow line whether they arrive at all.
    perMessageDeflate: {
      threshold: 32 * 1024,
      serverNoContextTakeover: true,
      clientNoContextTakeover: true,
      zlibDeflateOptions: { level: 1 },
    },
  });
  const alive = new WeakSet<WebSocket>();
  const unsent = new WeakMap<WebSocket, number>();
  const heartbeat = setInterval(() => {
    for (const socket of sockets.clients) {
      // Its answer to a ping may wait behind much that is still on the way to it.
      const isReading = socket.bufferedAmount < (unsent.get(socket) ?? 0);
      unsent.set(socket, socket.bufferedAmount);
      if (!alive.has(socket) && !isReading) socket.terminate();
      alive.delete(socket);
      socket.ping();
    }
  }, HEARTBEAT_MS);
  heartbeat.unref();

  const take = (socket: WebSocket, text: string) => {
    const send = (frame: ServiceFrame) => socket.send(JSON.stringify(frame));
    let id = Number(/^{"id":(\d+)/.exec(text)?.[1] ?? 0);
    try {
      if (text.length > LARGEST_QUESTION) refuse('badRequest', 'This is too large');
      if (!isQuickToRead(text)) refuse('badRequest', 'This has too many parts');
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
        send({ id, result: options.answer(user, call, request, Buffer.byteLength(text)) });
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
    const listen = inTurns(socket, take);
    socket.on('message', (data) => {
      alive.add(socket);
      const text = String(data);
      if (text.length > LARGEST_GREETING && !options.userOf(socket)) socket.terminate();
      else listen(text);
    });
  });

  return {
    attach(server: Server) {
      takeLines(server, '/im', (request, socket, head) =>
        sockets.handleUpgrade(request, socket, head, (opened) =>
          sockets.emit('connection', opened, request),
        ),
      );
    },
    async close() {
      clearInterval(heartbeat);
      for (const socket of sockets.clients) socket.terminate();
      await new Promise<void>((resolve) => sockets.close(() => resolve()));
    },
  };
}
