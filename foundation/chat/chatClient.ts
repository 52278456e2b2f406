import { AppError } from '@/foundation/errors/appError';
import { createStore } from '@/foundation/flow/store';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { forSameAccount } from '@/foundation/session/perAccount';
import { EVENT } from '@/platform/im/constants';
import { TUIChatEngine } from '@/platform/im/engine';
import { TUILogin } from '@/platform/im/login';
import type { IMChat, IMChatEvent, IMChatEvents } from '@/platform/im/client/chat.types';

/** Goes up whenever the chat object comes or goes. */
const chatChanges = createStore(0);

/** Called by the code that signs in to the chat service or out of it. */
export const notifyChatChanged = (): void => chatChanges.set((count) => count + 1);

export function getIMChat(): IMChat | undefined {
  return TUIChatEngine.getContext().chat ?? TUILogin.getContext().chat;
}

export const waitForIMChat = (patienceMs = 2000): Promise<IMChat | undefined> =>
  waitUntil(getIMChat, chatChanges.subscribe, patienceMs);

/** Calls back whenever the connection to the chat service is lost or restored. Returns a function that stops it. */
function onLineChange(chat: IMChat, callback: () => void): () => void {
  chat.on(EVENT.SDK_READY, callback);
  chat.on(EVENT.NET_STATE_CHANGE, callback);
  return () => {
    chat.off(EVENT.SDK_READY, callback);
    chat.off(EVENT.NET_STATE_CHANGE, callback);
  };
}

const notReady = () => new AppError('offline', undefined, 'IM_NOT_READY');

export async function waitForIMReady(chat: IMChat, timeoutMs = 5000): Promise<IMChat> {
  const readyChat = () => (chat.isReady() ? chat : undefined);
  if (!(await waitUntil(readyChat, (look) => onLineChange(chat, look), timeoutMs)))
    throw notReady();
  return chat;
}

interface IMAction<T> {
  /** Names the failure: "join-group" ends in "join-group_TIMEOUT". */
  actionName: string;
  run(chat: IMChat): Promise<T>;
  readyTimeoutMs?: number;
  timeoutMs?: number;
}

/**
 * The chat of the signed-in account. After a change of accounts this fails, so that the next one doesn't do what the
 * last one asked for.
 */
async function ownChat(): Promise<IMChat> {
  const chat = await forSameAccount(() => waitForIMChat());
  if (!chat) throw notReady();
  return chat;
}

/** Asks the chat service something, within a bound that callers can tell the user about. */
export async function withIMAction<T>(action: IMAction<T>): Promise<T> {
  const chat = await ownChat();
  await waitForIMReady(chat, action.readyTimeoutMs);
  const limit = Math.max(500, action.timeoutMs ?? 8000);
  const tooLate = () => new AppError('timeout', undefined, `${action.actionName}_TIMEOUT`);
  return forSameAccount(() => withTimeout(action.run(chat), limit, tooLate));
}

/**
 * Changes something on the chat service. Has no time limit: only the connection knows whether a change has failed for
 * good or may still be made.
 */
export async function withIMChange<T>(change: (chat: IMChat) => Promise<T>): Promise<T> {
  const chat = await ownChat();
  return forSameAccount(() => change(chat));
}

/**
 * Attaches something to the chat object, also to the next one after another sign-in. `attach` returns a function that
 * detaches it.
 */
export function withEveryChat(attach: (chat: IMChat) => () => void): () => void {
  let held: IMChat | undefined;
  let letGo = () => {};
  const look = () => {
    const chat = getIMChat();
    if (chat === held) return;
    letGo();
    held = chat;
    letGo = chat ? attach(chat) : () => {};
  };
  look();
  const stopLooking = chatChanges.subscribe(look);
  return () => {
    stopLooking();
    letGo();
  };
}

type Listeners = { [Event in IMChatEvent]?: (event: IMChatEvents[Event]) => void };

/**
 * Listens to events of the chat service, through every sign-in, until the returned function is called: `listenToChat({
 * [EVENT.MESSAGE_RECEIVED]: ({ data }) => … })`.
 */
export function listenToChat(listeners: Listeners): () => void {
  const heard = Object.entries(listeners) as [IMChatEvent, (event: unknown) => void][];
  return withEveryChat((chat) => {
    for (const [event, listener] of heard) chat.on(event, listener);
    return () => heard.forEach(([event, listener]) => chat.off(event, listener));
  });
}

/** Calls back whenever the connection to the chat service is lost or restored. */
export function subscribeIMConnection(callback: () => void): () => void {
  const ends = [
    chatChanges.subscribe(callback),
    withEveryChat((chat) => onLineChange(chat, callback)),
  ];
  return () => ends.forEach((end) => end());
}

/** Calls back whenever the chat service can be asked again. */
export const subscribeIMReadyOrReconnect = (callback: () => void): (() => void) =>
  withEveryChat((chat) => onLineChange(chat, () => chat.isReady() && callback()));
