/*
 * Keeps one WebSocket line for each signed-in user and carries questions, replies and news over
 * it. A new socket has to log in first, which ties it to a user; later questions are checked
 * against the same credentials and handed to the operation they name. A regular beat drops lines
 * that are silent, overfull or signed out. The user counts as gone when their current line closes,
 * but not when a newer one has replaced it.
 */
import type { Server } from 'node:http';
import { WebSocketServer, type WebSocket } from 'ws';
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import { createBrake } from '@/local/api/brake';
import { takeLines } from '@/local/api/upgrades';
import type { LocalContext } from '@/local/service';
import type { Operation } from './operation';
import type { News } from './records';

const LARGEST_QUESTION = 16 * 1024;
/** A phone that is silently gone is noticed after two of these. */
const BEAT_MS = 10_000;
/** How long somebody may stay who does not say who they are. */
const STRANGER_MS = 15_000;
/** Who does not read what they are told has to begin again. */
const MOST_UNREAD = 4 * 1024 * 1024;

const frame = z.object({
  id: z.number().int(),
  api: z.string().max(64),
  params: z.record(z.string(), z.unknown()).default({}),
});
const loginForm = z.object({
  sdkAppID: z.number(),
  userID: z.string().max(64),
  userSig: z.string().max(1000),
  language: z.enum(['en', 'zh']).default('en'),
  /** The same app as before the line broke. */
  isReturn: z.boolean().default(false),
});

/**
 * Kept for as long as the socket lives, so that the session can be checked again at each question
 * and each beat.
 */
interface Speaker {
  credentials: { sdkAppId: number; userId: string; userSig: string };
  language: string;
}

interface DoorOptions {
  operations: Record<string, Operation>;
  /** Gives what the phone should know of itself. */
  onCome(user: string, isReturn: boolean): object;
  onGone(user: string): void;
}

/** Takes what phones ask over their WebSockets at "/live-rooms", and tells them the news. */
export function createDoor({ im }: Pick<LocalContext, 'im'>) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_QUESTION });
  const speakers = new WeakMap<WebSocket, Speaker>();
  // The current line of each user, replaced at a new login.
  const lines = new Map<string, WebSocket>();
  // Sockets that have been heard from since the last beat.
  const alive = new WeakSet<WebSocket>();
  const isFair = createBrake(100, 10_000);

  /** Who only listens asks nothing that could be refused. */
  const isSignedOut = (socket: WebSocket): boolean => {
    // A socket without a login is not signed out; the timer for strangers deals with it.
    const speaker = speakers.get(socket);
    try {
      if (speaker) im.authenticate(speaker.credentials);
      return false;
    } catch {
      return true;
    }
  };
  const beat = setInterval(() => {
    for (const socket of sockets.clients) {
      const isStuck = !alive.has(socket) || socket.bufferedAmount > MOST_UNREAD;
      if (isStuck || isSignedOut(socket)) socket.terminate();
      // Taking the mark away makes the phone prove itself again before the next beat. One that
      // vanishes a second after connecting may pass the beat at 10 s, but is dropped at 20 s.
      alive.delete(socket);
      socket.ping();
    }
  }, BEAT_MS);
  // The timer alone does not keep the process running.
  beat.unref();

  const failureOf = (error: unknown, language = 'en') => {
    if (error instanceof Refusal) {
      return { code: error.details.code ?? error.status, message: error.wordsIn(language) };
    }
    if (error instanceof z.ZodError || error instanceof SyntaxError)
      return { code: 400, message: 'Not understood' };
    // Unexpected errors are logged here in full, while the phone gets a general message.
    console.error('[seated]', error);
    return { code: 500, message: 'The live rooms failed' };
  };

  async function answer(
    { operations, onCome }: DoorOptions,
    socket: WebSocket,
    api: string,
    params: unknown,
  ): Promise<unknown> {
    if (api === 'login') {
      const { sdkAppID, userID, userSig, language, isReturn } = loginForm.parse(params);
      const credentials = { sdkAppId: sdkAppID, userId: userID, userSig };
      // Throws before anything is stored, so a failed login leaves an existing line untouched.
      im.authenticate(credentials);
      // Nobody would notice when the first one is gone.
      if ((speakers.get(socket)?.credentials.userId ?? userID) !== userID) {
        throw new Refusal(400, 'This line is somebody else’s');
      }
      const before = lines.get(userID);
      speakers.set(socket, { credentials, language });
      // The new line has to be entered before the old one is terminated: the close handler of the
      // old one then finds another socket here and does not report the user as gone. Logging in
      // again on the same socket keeps it open.
      lines.set(userID, socket);
      if (before !== socket) before?.terminate();
      return onCome(userID, isReturn);
    }
    const speaker = speakers.get(socket);
    if (!speaker) throw new Refusal(401, ['Sign in first', '请先登录']);
    const { userId } = speaker.credentials;
    // The session may have ended since.
    im.authenticate(speaker.credentials);
    if (!isFair(userId)) throw new Refusal(429, ['Too much at once', '操作过于频繁']);
    // Names such as "constructor" exist on every plain object, so just the object's own keys count
    // as operations.
    const act = Object.hasOwn(operations, api) ? operations[api] : undefined;
    if (!act) throw new Refusal(404, `There is no "${api}" here`);
    // The user comes from the login and not from the parameters, so nobody can act in another's
    // name.
    return act(userId, params);
  }

  return {
    send(user: string, news: News) {
      // News for somebody without a line is dropped.
      lines.get(user)?.send(JSON.stringify(news));
    },
    /** Their session is over. */
    dismiss: (user: string) => lines.get(user)?.terminate(),
    open(server: Server, options: DoorOptions) {
      takeLines(server, '/live-rooms', (request, socket, head) =>
        sockets.handleUpgrade(request, socket, head, (opened) =>
          sockets.emit('connection', opened, request),
        ),
      );
      sockets.on('connection', (socket) => {
        alive.add(socket);
        const patience = setTimeout(() => {
          if (!speakers.has(socket)) socket.terminate();
        }, STRANGER_MS);
        socket.on('pong', () => alive.add(socket));
        // An "error" event without a listener would be thrown and could end the process.
        socket.on('error', () => socket.terminate());
        socket.on('close', () => {
          clearTimeout(patience);
          const user = speakers.get(socket)?.credentials.userId;
          if (!user || lines.get(user) !== socket) return;
          lines.delete(user);
          options.onGone(user);
        });
        socket.on('message', async (data) => {
          alive.add(socket);
          // Stays 0 if the question cannot be read, so that even then a reply goes out. Questions
          // on one line may overlap, and the ID tells the phone which one a reply belongs to.
          let id = 0;
          const reply = (result: object) => socket.send(JSON.stringify({ id, ...result }));
          try {
            const asked = frame.parse(JSON.parse(String(data)));
            ({ id } = asked);
            const given = await answer(options, socket, asked.api, asked.params);
            reply({ code: 0, message: 'ok', data: given });
          } catch (error) {
            reply(failureOf(error, speakers.get(socket)?.language));
          }
        });
      });
    },
    async close() {
      clearInterval(beat);
      // Closing the server does not end open connections by itself and waits for them, so they are
      // terminated first.
      for (const socket of sockets.clients) socket.terminate();
      await new Promise<void>((resolve) => sockets.close(() => resolve()));
    },
  };
}
