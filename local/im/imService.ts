import type { Server } from 'node:http';
import { WebSocketServer, type WebSocket } from 'ws';
import { z } from 'zod';
import type { Accounts } from '@/local/accounts/accounts';
import type { Store } from '@/local/store/database';
import { TYPES, type KickType } from '@/platform/im/constants';
import type { CustomPayload } from '@/platform/im/models';
import type { CallName, ServiceCalls, ServiceEvent, ServiceFrame } from '@/platform/im/protocol';
import { createCalls } from './calls';
import { createConversations, type Conversations } from './conversations';
import { createGroups, createMembership } from './groups';
import { ImError, refuse } from './imError';
import { createJournal } from './journal';
import { createLines } from './lines';
import { createMessages, type Draft } from './messages';
import { createPeople, SYSTEM_USER } from './people';
import { requests } from './requests';
import { createSigner } from './userSig';

export { imMigrations } from './schema';

interface ImServiceOptions {
  store: Store;
  accounts: Accounts;
  dataFolder: string;
  sdkAppId?: number;
}

const MAX_FRAME = 1024 * 1024;
/** A phone that is silently gone is noticed after two of these. */
const HEARTBEAT_MS = 20_000;

const frameForm = z.object({ id: z.number().int(), call: z.string(), request: z.unknown() });

/** The chat service: everything behind the WebSocket at "/im", and the doors for the core API. */
export function createImService(options: ImServiceOptions) {
  const { store, accounts, dataFolder, sdkAppId = 1400000001 } = options;
  const signer = createSigner(dataFolder, sdkAppId);
  const journal = createJournal(store);
  const lines = createLines({
    revision: journal.revision,
    describe: (user, changed) => conversations.describeChanged(user, changed),
  });
  const people = createPeople(store, accounts, journal, lines);
  const conversations: Conversations = createConversations(store, journal, lines, people);
  const membership = createMembership(store);
  const messages = createMessages(store, journal, lines, people, conversations, membership);
  const groups = createGroups(store, journal, lines, people, conversations, messages, membership);
  const calls = createCalls(people, conversations, messages, groups);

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

  /** Undefined when it is too much to tell. */
  const missedSince = (user: string, known: number): ServiceEvent[] | undefined => {
    const news = messages.missedSince(user, known);
    return (
      news && [...news, ...people.changedSince(user, known), ...groups.changedSince(user, known)]
    );
  };

  /** Signs a line in; what was missed follows the answer, before anything new. */
  const login = (socket: WebSocket, request: ServiceCalls['login']['request']) => {
    const { SDKAppID, userID, userSig, deviceID, knownUpTo } = request;
    const endsAt = signer.verify({ sdkAppId: SDKAppID, userId: userID, userSig });
    if (accounts.byImUserId(userID)?.status !== 'active') {
      refuse('personNotFound', 'This account is not in use');
    }
    const missed =
      knownUpTo === undefined ? ([] as ServiceEvent[]) : missedSince(userID, knownUpTo);
    // While missed events are on their way, the phone knows no more than before.
    const upTo = (missed?.length ? knownUpTo : undefined) ?? journal.revision();
    const result = { userID, upTo, isGap: missed === undefined };
    const expiry = setTimeout(
      () => lines.kick(userID, TYPES.KICKED_OUT_USERSIG_EXPIRED),
      Math.min(endsAt - Date.now(), 2 ** 31 - 1),
    );
    socket.once('close', () => clearTimeout(expiry));
    return {
      userID,
      result,
      begin() {
        lines.open(userID, deviceID, socket);
        lines.tellTogether(userID, missed ?? []);
      },
    };
  };

  sockets.on('connection', (socket) => {
    let user: string | undefined;
    const send = (frame: ServiceFrame) => socket.send(JSON.stringify(frame));
    alive.add(socket);
    socket.on('pong', () => alive.add(socket));
    socket.on('error', () => socket.terminate());
    socket.on('message', (data) => {
      alive.add(socket);
      let id = 0;
      try {
        const frame = frameForm.parse(JSON.parse(String(data)));
        id = frame.id;
        const form = requests[frame.call as CallName];
        if (!form) refuse('badRequest', `There is no call "${frame.call}"`);
        const request = form.parse(frame.request ?? null);
        if (frame.call === 'login') {
          const begun = login(socket, request as ServiceCalls['login']['request']);
          user = begun.userID;
          send({ id, result: begun.result });
          begun.begin();
        } else if (!user) {
          refuse('notSignedIn', 'Sign in first');
        } else if (frame.call === 'logout') {
          lines.close(user);
          user = undefined;
          send({ id, result: null });
        } else {
          // The form of this very call has just been checked.
          const handler = calls[frame.call as keyof typeof calls] as (
            user: string,
            request: unknown,
          ) => ServiceCalls[CallName]['result'];
          send({ id, result: handler(user, request) });
        }
      } catch (error) {
        if (error instanceof ImError) send({ id, code: error.code, message: error.message });
        else if (error instanceof z.ZodError || error instanceof SyntaxError) {
          send({ id, code: 10004, message: `Not understood: ${error.message}` });
        } else {
          console.error('[im]', error);
          send({ id, code: 10001, message: 'The chat service failed' });
        }
      }
    });
  });

  return {
    people,
    groups,
    sdkAppId,
    isOnline: lines.isOnline,
    issueUserSig: signer.issue,
    verifyUserSig: signer.verify,
    onUndelivered: messages.onUndelivered,
    kick: (user: string, reason: KickType) => lines.kick(user, reason),

    /** A message that the system itself writes: a notice, a card, a call signal. */
    sendCustom(
      to: { user: string } | { group: string },
      card: Record<string, unknown>,
      { from = SYSTEM_USER, isKept = true, description = '' } = {},
    ) {
      const payload: CustomPayload = { data: JSON.stringify(card), description, extension: '' };
      const draft = { type: TYPES.MSG_CUSTOM, payload };
      journal.change(() => {
        if ('group' in to) messages.toGroup(from, to.group, draft);
        else if (isKept) messages.toPerson(from, to.user, draft);
        else messages.deliverOnly(from, { user: to.user, peer: from, isGroup: false }, draft);
      });
    },
    sendText(from: string, to: string, text: string) {
      journal.change(() => messages.toPerson(from, to, { type: TYPES.MSG_TEXT, payload: { text } }));
    },
    /** For seeds: what has happened before this machine was there. */
    at: journal.at,
    write(from: string, to: { user: string } | { group: string }, draft: Draft) {
      journal.change(() =>
        'group' in to
          ? messages.toGroup(from, to.group, draft)
          : messages.toPerson(from, to.user, draft),
      );
    },
    /** For seeds and the core API: the same calls, with the same checks, as a phone makes. */
    as: <Name extends keyof typeof calls>(
      user: string,
      name: Name,
      request: ServiceCalls[Name]['request'],
    ) => calls[name](user, request as never) as ServiceCalls[Name]['result'],

    attach(server: Server) {
      server.on('upgrade', (request, socket, head) => {
        if (new URL(request.url ?? '/', 'http://localhost').pathname !== '/im') return;
        sockets.handleUpgrade(request, socket, head, (opened) =>
          sockets.emit('connection', opened, request),
        );
      });
    },
    async close() {
      clearInterval(heartbeat);
      lines.closeAll();
      for (const socket of sockets.clients) socket.terminate();
      await new Promise<void>((resolve) => sockets.close(() => resolve()));
    },
  };
}
