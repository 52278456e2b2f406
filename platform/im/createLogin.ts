import { TimeoutError, withTimeout } from '@/foundation/flow/withTimeout';
import type { ChatSession, OpenChat } from './engine/createEngine';
import type {
  CoreEventListener,
  CoreService,
  EngineLogin,
  LoginService,
} from './engine/engine.types';

export const LOGIN_STATE_CHANGED = 'loginStateChanged';
export const USER_LOGIN_SUCCESS = 'userLoginSuccess';

/** Without a line the app goes on after this; the account signs in as soon as the line is there. */
const PATIENCE = 8000;

export function createCore() {
  const registrations = new Set<{ event: string; subKey: string; listener: CoreEventListener }>();
  const core: CoreService = {
    registerEvent: (event, subKey, listener) => void registrations.add({ event, subKey, listener }),
    unregisterEvent(event, subKey, listener) {
      for (const one of registrations) {
        const isMeant = one.event === event && one.subKey === subKey && one.listener === listener;
        if (isMeant) registrations.delete(one);
      }
    },
  };
  const notify = (event: string, subKey: string) => {
    for (const one of [...registrations]) {
      if (one.event === event && one.subKey === subKey) one.listener.onNotifyEvent(event, subKey);
    }
  };
  return { core, notify };
}

/** Signs one account in and out of the chat service, and holds its chat object meanwhile. */
export function createLogin(
  openChat: OpenChat,
  notify: (event: string, subKey: string) => void,
): LoginService {
  let current: { line: ChatSession; credentials: EngineLogin; signedIn: Promise<void> } | undefined;

  const logout = async () => {
    const ended = current;
    current = undefined;
    await ended?.line.close();
  };
  const begin = (credentials: EngineLogin) => {
    const line = openChat(credentials);
    const signedIn = line.ready.then(
      () => {
        if (current === session) notify(LOGIN_STATE_CHANGED, USER_LOGIN_SUCCESS);
      },
      async (error: unknown) => {
        if (current === session) await logout();
        throw error;
      },
    );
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
