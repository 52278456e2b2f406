import { TimeoutError, withTimeout } from '@/foundation/flow/withTimeout';
import type { ChatSession, OpenChat } from './engine/createEngine';
import type { EngineLogin, LoginService } from './engine/engine.types';

/** Without a line the app goes on after this; the account signs in as soon as the line is there. */
const PATIENCE = 8000;

/** Signs one account in and out of the chat service, and holds its chat object meanwhile. */
export function createLogin(openChat: OpenChat): LoginService {
  let current: { line: ChatSession; credentials: EngineLogin; signedIn: Promise<void> } | undefined;

  const logout = async () => {
    const ended = current;
    current = undefined;
    await ended?.line.close();
  };
  const begin = (credentials: EngineLogin) => {
    const line = openChat(credentials);
    const signedIn = line.ready.catch(async (error: unknown) => {
      if (current === session) await logout();
      throw error;
    });
    const session = { line, credentials, signedIn };
    return session;
  };
  const isSame = (a: EngineLogin, b: EngineLogin) =>
    a.SDKAppID === b.SDKAppID && a.userID === b.userID && a.userSig === b.userSig;

  const login = async (credentials: EngineLogin) => {
    let session = current;
    if (!session || !isSame(session.credentials, credentials)) {
      void logout();
      session = current = begin(credentials);
    }
    await withTimeout(session.signedIn, PATIENCE).catch((error: unknown) => {
      if (!(error instanceof TimeoutError)) throw error;
    });
  };

  return {
    login,
    logout,
    getContext() {
      if (!current) return {};
      const { SDKAppID, userID, userSig } = current.credentials;
      return { chat: current.line.chat, SDKAppID, userID, userSig };
    },
  };
}
