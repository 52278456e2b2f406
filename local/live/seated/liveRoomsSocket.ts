import type { Server } from 'node:http';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import { createSocketServer, sendToSocket } from '@/local/api/socketServer';
import type { LocalContext } from '@/local/service';
import { createMadeOnce } from './madeOnce';
import type { Operation } from './operation';
import type { ServerPush } from './records';

const loginForm = z.object({
  sdkAppID: z.number(),
  userID: z.string().max(64),
  userSig: z.string().max(1000),
  language: z.enum(['en', 'zh']).default('en'),
  /** The app reconnects after a lost connection; false when it was opened anew. */
  isReturn: z.boolean().default(false),
});

export type Language = 'en' | 'zh';

interface Speaker {
  credentials: { sdkAppId: number; userId: string; userSig: string };
  language: Language;
}

interface LiveRoomsSocketOptions {
  operations: Record<string, Operation>;
  /** Returns the answer to a login: the user's own record, and whether they are in a room. */
  onCome(user: string, isReturn: boolean): object;
  /** Called when a user's connection is lost; they may come back. */
  onGone(user: string): void;
  onSignedOut(user: string): void;
}

/** The WebSocket of live rooms with seats: phones send operations and get updates, one connection for each user. */
export function createLiveRoomsSocket({ im }: Pick<LocalContext, 'im'>) {
  const speakers = new WeakMap<WebSocket, Speaker>();
  const lines = new Map<string, WebSocket>();
  const isFair = createRateLimit(100, 10_000);
  const madeOnce = createMadeOnce();
  let door: ReturnType<typeof createSocketServer> | undefined;

  function userOf(socket: WebSocket): string | undefined {
    const speaker = speakers.get(socket);
    try {
      // The session may have ended since.
      if (speaker) im.authenticate(speaker.credentials);
      return speaker?.credentials.userId;
    } catch {
      return undefined;
    }
  }
  /** Forgets a connection; returns its user, unless they have a newer one. */
  function forget(socket: WebSocket): string | undefined {
    const user = speakers.get(socket)?.credentials.userId;
    speakers.delete(socket);
    if (!user || lines.get(user) !== socket) return undefined;
    lines.delete(user);
    return user;
  }

  const lineOptions = ({ operations, onCome, onGone, onSignedOut }: LiveRoomsSocketOptions) => ({
    path: '/live-rooms',
    largestQuestion: 16 * 1024,
    beatMs: 10_000,
    userOf,
    languageOf: (socket: WebSocket) => speakers.get(socket)?.language,
    login(socket: WebSocket, request: unknown, reply: (result: object) => void) {
      const { sdkAppID, userID, userSig, language, isReturn } = loginForm.parse(request);
      const credentials = { sdkAppId: sdkAppID, userId: userID, userSig };
      im.authenticate(credentials);
      // With a second user on the same socket, nobody would notice when the first one is gone.
      if (speakers.has(socket)) throw new Refusal(400, 'This line is somebody’s already');
      const before = lines.get(userID);
      speakers.set(socket, { credentials, language });
      lines.set(userID, socket);
      before?.terminate();
      socket.once('close', () => {
        const user = forget(socket);
        if (user) onGone(user);
      });
      reply(onCome(userID, isReturn));
    },
    logout(socket: WebSocket) {
      const user = forget(socket);
      if (user) onSignedOut(user);
    },
    answer(user: string, call: string, request: unknown, _size: number, key?: string) {
      if (!isFair(user)) throw new Refusal(429, ['Too much at once', '操作过于频繁']);
      const act = Object.hasOwn(operations, call) ? operations[call] : undefined;
      if (!act) throw new Refusal(404, `There is no "${call}" here`);
      return madeOnce(user, key, () => act(user, request));
    },
  });

  return {
    send(user: string, news: ServerPush) {
      const socket = lines.get(user);
      if (socket) sendToSocket(socket, news);
    },
    /** The language in which a user reads refusals and names. */
    languageOf(user: string): Language {
      const socket = lines.get(user);
      return (socket && speakers.get(socket)?.language) ?? 'en';
    },
    speak(user: string, language: Language) {
      const socket = lines.get(user);
      const speaker = socket && speakers.get(socket);
      if (speaker) speaker.language = language;
    },
    /** Closes the connection of a user whose session is over. */
    dismiss: (user: string) => lines.get(user)?.terminate(),
    open(server: Server, options: LiveRoomsSocketOptions) {
      door = createSocketServer(lineOptions(options));
      door.attach(server);
    },
    close: async () => door?.close(),
  };
}
