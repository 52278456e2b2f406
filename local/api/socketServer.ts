import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import { WebSocket, WebSocketServer } from 'ws';
import { z } from 'zod';
import { isDiskFull } from '@/local/store/database';
import { LINE_CODE, type AnswerFrame, type Welcome } from '@/platform/streams/frames';
import { Refusal } from './answers';
import { inFairShare, strangerAt } from './fairShare';
import { holdIdleSocket, keepSocket } from './idleSockets';
import { isCheapToParse, withoutBidiOverrides } from './json';
import { acceptSockets } from './acceptSockets';

/** How long a connection may stay open without a sign-in. */
const STRANGER_MS = 15_000;

/** After a close, a phone has this time to read the last messages; then it is cut off. */
const GOODBYE = { closeTimeout: 3000 };

/** Bytes of a message before the sign-in. */
const LARGEST_GREETING = 4096;
const LONG_MS = 100;
const MOST_WAITING = 500;
/** Characters. */
const LARGEST_WAITING = 4 * 1024 * 1024;
/** Bytes of answers that a phone has not read yet: it gets the next one when it has. */
const MOST_UNREAD = 1024 * 1024;
const UNREAD_PAUSE_MS = 50;
/** A phone with more unread bytes is cut off; when it comes back, it gets what it missed. */
const MOST_UNSENT = 32 * 1024 * 1024;
/** Unread bytes of all slow phones together: some dozen that read nothing would take gigabytes. */
const MOST_UNSENT_TOGETHER = 256 * 1024 * 1024;

interface SocketServerOptions {
  path: string;
  /** In characters: more than any of the app's own questions. */
  largestQuestion: number;
  /** A phone that is silently gone is noticed after two of these. */
  beatMs: number;
  /** The user signed in on this socket; undefined once their session has ended. */
  userOf(socket: WebSocket): string | undefined;
  /** Signs a user in. Events for them must come after the reply. */
  login(socket: WebSocket, request: unknown, reply: (result: object) => void): void;
  logout(socket: WebSocket): void;
  /** `size` of the question in bytes; `key` as for `QuestionFrame`, which every service here keeps. */
  answer(user: string, call: string, request: unknown, size: number, key?: string): unknown;
  /** The language in which the user reads refusals. */
  languageOf?(socket: WebSocket): string | undefined;
}

const TOO_MUCH = { code: LINE_CODE.notUnderstood };
const frameForm = z.object({
  id: z.number().int(),
  call: z.string().max(64),
  request: z.unknown().optional(),
  key: z.string().max(64).optional(),
});

/** Private fields of the WebSocket package: it limits the size of messages only for all sockets of a path. */
interface Bounds {
  _receiver: { _maxPayload: number };
  _extensions: Record<string, { _maxPayload: number }>;
}
/** Limits a socket's messages to so many bytes, unpacked: a few kilobytes on the way can become megabytes here. */
function limitMessageSize(socket: WebSocket, size: number): void {
  const { _receiver, _extensions } = socket as unknown as Bounds;
  for (const part of [_receiver, ...Object.values(_extensions)]) part._maxPayload = size;
}

const slow = new Set<WebSocket>();

/** Cuts off the phone with the most unread bytes, if all together have too many. */
function makeRoom() {
  let together = 0;
  let [slowest] = slow;
  for (const socket of slow) {
    const unread = socket.readyState === WebSocket.CLOSED ? 0 : socket.bufferedAmount;
    if (unread <= MOST_UNREAD) slow.delete(socket);
    together += unread;
    if (slowest && unread > slowest.bufferedAmount) slowest = socket;
  }
  if (!slowest || together <= MOST_UNSENT_TOGETHER) return;
  slow.delete(slowest);
  slowest.terminate();
}

let latest = { frame: {}, text: '{}' };
/** The text of a frame, written once for all who get the same one in turn. */
function textOf(frame: object): string {
  if (latest.frame !== frame) latest = { frame, text: JSON.stringify(frame) };
  return latest.text;
}

/** Sends a frame to a phone; one that reads too slowly is cut off, and has to connect again. */
export function sendToSocket(socket: WebSocket, frame: object): void {
  if (socket.bufferedAmount > MOST_UNSENT) return socket.terminate();
  socket.send(textOf(frame));
  if (socket.bufferedAmount <= MOST_UNREAD) return;
  slow.add(socket);
  makeRoom();
}

/**
 * Handles a phone's messages in their order, one at a time, and leaves other callers their share. A phone that doesn't
 * read the answers gets no more of them: they would fill the memory.
 */
function inTurns(
  socket: WebSocket,
  callerOf: (socket: WebSocket) => string,
  take: (socket: WebSocket, text: string) => void,
) {
  let waiting: string[] = [];
  let size = 0;
  let isPlanned = false;

  const plan = (pause = 0) => {
    if (isPlanned || waiting.length === 0) return;
    isPlanned = true;
    const isReading = socket.bufferedAmount < MOST_UNREAD;
    const wait = Math.max(pause, isReading ? 0 : UNREAD_PAUSE_MS);
    if (wait > 0) setTimeout(unplan, wait);
    else inFairShare(callerOf(socket), takeNext);
  };
  const unplan = () => {
    isPlanned = false;
    plan();
  };
  const takeNext = () => {
    isPlanned = false;
    const text = waiting.shift();
    if (text === undefined) return;
    size -= text.length;
    const began = performance.now();
    take(socket, text);
    const used = performance.now() - began;
    if (socket.isPaused && waiting.length < MOST_WAITING / 2) socket.resume();
    // After a long request, such as a search, the caller leaves twice that time to the others.
    plan(used > LONG_MS ? 2 * used : 0);
  };
  socket.once('close', () => (waiting = []));
  return (text: string) => {
    waiting.push(text);
    size += text.length;
    plan();
    if (waiting.length > MOST_WAITING || size > LARGEST_WAITING) socket.pause();
  };
}

/** Takes what phones send over their WebSockets at a path of the services, and answers it. */
export function createSocketServer(options: SocketServerOptions) {
  const { path, largestQuestion, beatMs, userOf } = options;
  const sockets = new WebSocketServer({
    noServer: true,
    ...GOODBYE,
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
  /** The caller whose share of time each socket uses. */
  const callers = new WeakMap<WebSocket, string>();
  const places = new WeakMap<WebSocket, Socket>();
  /** Sockets on which a user has signed in. */
  const greeted = new WeakSet<WebSocket>();
  const heartbeat = setInterval(() => {
    for (const socket of sockets.clients) {
      // A phone that is still reading may answer a ping late, behind much unread data.
      const isReading = socket.bufferedAmount < (unsent.get(socket) ?? 0);
      unsent.set(socket, socket.bufferedAmount);
      const isGone = !alive.has(socket) && !isReading;
      if (isGone || (greeted.has(socket) && !userOf(socket))) socket.terminate();
      alive.delete(socket);
      socket.ping();
    }
  }, beatMs);
  heartbeat.unref();

  const refusalOf = (socket: WebSocket, error: unknown): { code: number; message: string } => {
    if (error instanceof Refusal) {
      const message = error.wordsIn(options.languageOf?.(socket));
      return { code: error.details.code ?? error.status, message };
    }
    if (error instanceof z.ZodError) {
      const [issue] = error.issues;
      const message = `${issue?.path.join('.') ?? ''}: ${issue?.message ?? 'not understood'}`;
      return { code: LINE_CODE.notUnderstood, message };
    }
    if (error instanceof SyntaxError)
      return { code: LINE_CODE.notUnderstood, message: 'Not understood' };
    if (isDiskFull(error)) {
      return { code: LINE_CODE.failed, message: 'The disk of the service is full' };
    }
    console.error(`[${path}]`, error);
    return { code: LINE_CODE.failed, message: 'The service failed' };
  };

  const answer = (socket: WebSocket, text: string, frame: z.infer<typeof frameForm>): unknown => {
    const user = userOf(socket);
    if (!user) throw new Refusal(401, 'Sign in first', { code: LINE_CODE.notSignedIn });
    const { call, request = null, key } = frame;
    return call === 'beat'
      ? null
      : options.answer(user, call, request, Buffer.byteLength(text), key);
  };

  const take = (socket: WebSocket, text: string) => {
    const send = (frame: AnswerFrame) => sendToSocket(socket, frame);
    let id = Number(/^{"id":(\d+)/.exec(text)?.[1] ?? 0);
    const refuse = (error: unknown) => send({ id, ...refusalOf(socket, error) });
    const reply = (result: unknown) => send({ id, result: result ?? null });
    try {
      if (text.length > largestQuestion) throw new Refusal(400, 'This is too large', TOO_MUCH);
      if (!isCheapToParse(text)) throw new Refusal(400, 'This has too many parts', TOO_MUCH);
      const said: unknown = JSON.parse(withoutBidiOverrides(text));
      if (said instanceof Object && 'id' in said && typeof said.id === 'number') id = said.id;
      const frame = frameForm.parse(said);
      const { call, request = null } = frame;
      if (call === 'login') {
        const welcome: Welcome = { keepsKeys: true };
        options.login(socket, request, (result) => reply({ ...result, ...welcome }));
        greeted.add(socket);
        callers.set(socket, userOf(socket) ?? '');
        const place = places.get(socket);
        if (place) keepSocket(place);
        // Larger than `largestQuestion`, so that a message that is a little too large gets a refusal.
        limitMessageSize(socket, 4 * largestQuestion);
      } else if (call === 'logout') {
        options.logout(socket);
        limitMessageSize(socket, LARGEST_GREETING);
        reply(null);
      } else {
        const result = answer(socket, text, frame);
        if (result instanceof Promise) result.then(reply, refuse);
        else reply(result);
      }
    } catch (error) {
      refuse(error);
    }
  };

  sockets.on('connection', (socket, { socket: place }) => {
    callers.set(socket, strangerAt(place.remoteAddress));
    places.set(socket, place);
    holdIdleSocket(place);
    limitMessageSize(socket, LARGEST_GREETING);
    alive.add(socket);
    const patience = setTimeout(() => {
      if (!userOf(socket)) socket.terminate();
    }, STRANGER_MS);
    socket.on('close', () => clearTimeout(patience));
    socket.on('pong', () => alive.add(socket));
    socket.on('error', () => socket.terminate());
    const listen = inTurns(socket, (one) => callers.get(one) ?? '', take);
    socket.on('message', (data) => {
      alive.add(socket);
      listen(String(data));
    });
  });

  return {
    attach(server: Server) {
      acceptSockets(server, path, (request, socket, head) =>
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
