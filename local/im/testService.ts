/*
 * Starts the chat server on a temporary folder and gives tests simulated phones that talk to it
 * over WebSockets. Each line logs in by itself, matches answers to its calls by id and collects
 * the events it hears. Call end when done, which stops the server and deletes the folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import type { CallName, ServiceCalls, ServiceEvent, ServiceFrame } from '@/platform/im/protocol';
import { startChatServer } from './standalone';

/** The real service on a store of its own, and lines that speak the bare protocol. */
export async function startTestService() {
  const folder = mkdtempSync(join(tmpdir(), 'vorna-im-service-'));
  const server = await startChatServer(folder);
  const { im, accounts } = server;

  // Resolves once the socket is open, without waiting for the login. The login promise is handed
  // over instead, so a test can await it or expect its refusal.
  const line = async (user: string, deviceID: string, knownUpTo?: number) => {
    const socket = new WebSocket(`${server.origin.replace('http', 'ws')}/im`);
    const answers = new Map<number, (frame: ServiceFrame) => void>();
    const heard: Extract<ServiceFrame, { event: unknown }>[] = [];
    let lastID = 0;
    // Listens before the socket opens, so no early frame is lost. Frames with an event are kept in
    // order of arrival; others go to the call with their id.
    socket.on('message', (data) => {
      const frame = JSON.parse(String(data)) as ServiceFrame;
      if ('event' in frame) heard.push(frame);
      else answers.get(frame.id)?.(frame);
    });
    const isClosed = new Promise<void>((resolve) => socket.once('close', () => resolve()));
    await new Promise((resolve) => socket.once('open', resolve));

    const ask = async <Name extends CallName>(
      call: Name,
      request: ServiceCalls[Name]['request'],
    ) => {
      const id = (lastID += 1);
      // The resolver is stored before the request is sent, so the answer finds it waiting.
      const answer = new Promise<ServiceFrame>((resolve) => void answers.set(id, resolve));
      socket.send(JSON.stringify({ id, call, request }));
      // A closed line ends the wait too: frame is then undefined, and the error below carries no
      // details from the service.
      const frame = await Promise.race([answer, isClosed]);
      if (frame && 'result' in frame) return frame.result as ServiceCalls[Name]['result'];
      throw Object.assign(new Error('refused'), frame);
    };
    const { sdkAppId: SDKAppID, userId: userID, userSig } = im.issueUserSig(user);
    const login = ask('login', { SDKAppID, userID, userSig, deviceID, knownUpTo });
    return {
      login,
      ask,
      socket,
      heard,
      isClosed,
      events: <Type extends ServiceEvent['type']>(type: Type) =>
        heard.flatMap(({ event }) =>
          event.type === type ? [event as Extract<ServiceEvent, { type: Type }>] : [],
        ),
      // Cuts the connection without a closing handshake, much as a phone that loses its network.
      leave: () => socket.terminate(),
    };
  };

  return {
    ...server,
    line,
    person: (name: string) => accounts.create({ name }).imUserId,
    async end() {
      // The server closes its database before the folder that holds it is removed.
      await server.stop();
      rmSync(folder, { recursive: true });
    },
  };
}
export type TestService = Awaited<ReturnType<typeof startTestService>>;

/** A text as phones send it. */
export const textTo = (to: string, text: string, ID = `${Math.random()}`) => ({
  ID,
  to,
  type: 'TIMTextElem' as const,
  conversationType: 'C2C' as const,
  payload: { text },
  cloudCustomData: '',
});
