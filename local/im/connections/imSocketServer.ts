import type { WebSocket } from 'ws';
import { createSocketServer } from '@/local/api/socketServer';
import { refuse } from '@/local/im/imError';
import type { ServiceCalls } from '@/platform/im/protocol';
import { requestSchemas, type Question } from './requestSchemas';

export type Login = ServiceCalls['login'];

interface ImSocketOptions {
  /** The user signed in on this socket, if any. */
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
  /** `size` of the question in bytes; `key` as for `QuestionFrame`. */
  answer(
    user: string,
    call: Question,
    request: unknown,
    size: number,
    key?: string,
  ): ServiceCalls[Question]['result'];
}

const isQuestion = (call: string): call is Question =>
  call !== 'login' && Object.hasOwn(requestSchemas, call);

/** The WebSocket over which phones talk to the chat service. */
export function createImSocketServer({ userOf, login, logout, answer }: ImSocketOptions) {
  return createSocketServer({
    path: '/im',
    // Merged histories with their messages are the largest.
    largestQuestion: 1024 * 1024,
    beatMs: 20_000,
    userOf,
    logout,
    login(socket, request, reply) {
      const session = login(socket, requestSchemas.login.parse(request));
      if (!session) return;
      reply(session.result);
      session.begin();
    },
    answer(user, call, request, size, key) {
      if (!isQuestion(call)) refuse('badRequest', 'There is no such call');
      return answer(user, call, requestSchemas[call].parse(request), size, key);
    },
  });
}
