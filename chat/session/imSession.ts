import { getIMChat, notifyChatChanged } from '@/foundation/chat/chatClient';
import { sessionKeyOf, type ImCredentials } from '@/foundation/session/session.types';
import type { IMChat } from '@/platform/im/client/chat.types';
import { EVENT } from '@/platform/im/constants';
import { TUIChatEngine } from '@/platform/im/engine';
import { TUILogin } from '@/platform/im/login';
import {
  clearChatMediaCacheForScope,
  clearChatMediaCacheOfOthers,
} from '@/chat/media/chatMediaCache';
import { sendGuard } from '@/chat/sending/sendGuard';

// Nothing else in the app signs in to the chat service, out of it, or makes a chat object.

interface Login {
  key: string;
  result: Promise<void>;
}

let current: Login | null = null;
/** Goes up with every logout; a login that began before it must not last. */
let generation = 0;
let lastStep: Promise<unknown> = Promise.resolve();

export const getImLoginPromise = (): Promise<void> | null => current?.result ?? null;

/** Logs in to the chat service. The same credentials share one login; others wait for their turn. */
export function ensureImLogin(credentials: ImCredentials): Promise<void> {
  const key = sessionKeyOf(credentials);
  if (current?.key === key) return current.result;
  const own = generation;
  const isWanted = () => own === generation;
  const step = lastStep.then(async () => {
    // A logout came while this login was still waiting for its turn.
    if (!isWanted()) return;
    await loginTUILoginAndChatEngine(credentials, isWanted);
    if (!isWanted()) await destroyImSession(credentials.userId);
  });
  lastStep = step.catch(() => undefined);
  const login: Login = {
    key,
    result: step.catch((error: unknown) => {
      console.warn('[IM] ensureImLogin failed:', error);
      if (current === login) current = null;
      throw error;
    }),
  };
  current = login;
  return login.result;
}

async function loginTUILoginAndChatEngine(
  { sdkAppId, userId, userSig }: ImCredentials,
  isWanted: () => boolean,
): Promise<void> {
  // Removes the media and logins of earlier accounts, whose sign-out may not have finished.
  await Promise.all([clearChatMediaCacheOfOthers(userId), logoutEngines()]);
  if (!isWanted()) return;
  const credentials = { SDKAppID: sdkAppId, userID: userId, userSig, guard: sendGuard };
  const signingIn = TUILogin.login(credentials);
  const join = () => {
    const { chat } = TUILogin.getContext();
    return TUIChatEngine.login({ ...credentials, ...(chat && { chat }) });
  };
  // The chat object exists before the login has finished, so screens can join already.
  const joining = TUILogin.getContext().chat && join();
  listenForKick();
  await signingIn.catch(async (error: unknown) => {
    console.warn('[IM] TUILogin.login failed, fallback to TUIChatEngine.login only', error);
    await TUIChatEngine.destroy(true);
  });
  await joining;
  if (!isWanted()) return;
  await join();
  listenForKick();
}

type HearKick = (kind?: string) => void;
const kickListeners = new Set<HearKick>();
const attended = new WeakSet<IMChat>();
/** A kick that came before anybody listened. */
let missedKick: string | null = null;

/** Hears how the service ends the login, from the chat object's first moment. */
function listenForKick(): void {
  const chat = getIMChat();
  if (!chat || attended.has(chat)) return;
  attended.add(chat);
  notifyChatChanged();
  missedKick = null;
  chat.on(EVENT.KICKED_OUT, ({ data }) => {
    console.info('[sessionForceLogout] IM KICKED_OUT', data.type);
    if (kickListeners.size === 0) missedKick = data.type;
    for (const listener of [...kickListeners]) listener(data.type);
  });
}

async function logoutEngines(): Promise<void> {
  for (const end of [() => TUIChatEngine.destroy(true), () => TUILogin.logout()]) {
    await end().catch((error: unknown) => console.warn('[IM] session not ended cleanly', error));
  }
  notifyChatChanged();
}

async function destroyImSession(userId: string | null): Promise<void> {
  await logoutEngines();
  if (userId) await clearChatMediaCacheForScope(userId);
}

const getCurrentIMUserId = () =>
  TUIChatEngine.getMyUserID().trim() || getIMChat()?.getMyUserID().trim() || null;

/** Ends the session at once; a login still under way undoes itself, and the next one waits for both. */
export function logoutTencentIM(): Promise<void> {
  generation += 1;
  current = null;
  // The kick belonged to this login, not to the next one.
  missedKick = null;
  const ending = destroyImSession(getCurrentIMUserId());
  lastStep = Promise.all([lastStep, ending]);
  return ending;
}

/** Tells how the chat service ended the login, as when the same account signs in elsewhere. */
export function subscribeImKickedOut(callback: HearKick): () => void {
  kickListeners.add(callback);
  if (missedKick !== null) {
    const kind = missedKick;
    missedKick = null;
    callback(kind);
  }
  return () => void kickListeners.delete(callback);
}
