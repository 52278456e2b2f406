/*
 * Drives the login queue against a fake chat service that stands in for both the login and the
 * engine module. A login can be held until the test answers it, which makes overlaps repeatable,
 * and a log records the order of wipes, logins and engine joins. The session module keeps its
 * current login and its queue between tests, so a logout comes before every one. The last parts
 * check time limits on chat operations and a kick that arrives before anybody listens.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { EngineLogin } from '@/platform/im/engine/engine.types';
import { waitForIMReady, withIMAction } from '@/foundation/chat/chatClient';
import {
  ensureImLogin,
  getImLoginPromise,
  logoutTencentIM,
  subscribeImKickedOut,
} from './imSession';

/** A chat service that signs people in when the test says so, and a record of what happened. */
const service = vi.hoisted(() => {
  const state = {
    log: [] as string[],
    user: '',
    isSlow: false,
    isRefusing: false,
    // Does nothing until the session registers its listener through on(); after that, calling it
    // plays a kick by the service.
    kick: (_news: { data: { type: string } }) => {},
  };
  const held: (() => void)[] = [];
  const chat = () => ({
    isReady: () => true,
    getMyUserID: () => state.user,
    on: (_event: string, listener: typeof state.kick) => void (state.kick = listener),
    sendMessage: async () => ({}),
    resendMessage: async () => ({}),
  });
  // There is a chat object only while somebody is signed in, so a held login offers nothing that
  // the engine could join early.
  const context = () => (state.user ? { chat: chat() } : {});
  return Object.assign(state, {
    // Lets the oldest held login go on, and does nothing when none is held.
    answer: () => held.shift()?.(),
    isAsked: () => held.length > 0,
    TUILogin: {
      async login({ userID }: EngineLogin) {
        state.log.push(`login ${userID}`);
        // While held, the user isn't set and the engine joins once, afterwards. Without the hold
        // the user is set before the first await, so the engine joins early and again at the end.
        if (state.isSlow) await new Promise<void>((resolve) => held.push(resolve));
        if (state.isRefusing) throw new Error('refused');
        state.user = userID;
      },
      async logout() {
        state.user = '';
      },
      getContext: context,
    },
    TUIChatEngine: {
      async login({ userID }: EngineLogin) {
        // The engine has to refuse as well: a failed TUILogin alone is caught and the engine login
        // is tried in its place.
        if (state.isRefusing) throw new Error('refused');
        state.log.push(`engine ${userID}`);
      },
      async destroy() {},
      getContext: context,
      getMyUserID: () => state.user,
    },
  });
});
vi.mock('@/platform/im/login', () => ({ TUILogin: service.TUILogin }));
vi.mock('@/platform/im/engine', () => ({
  TUIChatEngine: service.TUIChatEngine,
  TUIStore: {},
}));
vi.mock('@/chat/media/chatMediaCache', () => ({
  clearChatMediaCacheForScope: async (user: string) => void service.log.push(`wipe ${user}`),
  clearChatMediaCacheOfOthers: async (user: string) =>
    void service.log.push(`wipe all but ${user}`),
}));

const as = (userId: string) => ({ sdkAppId: 1, userId, userSig: 'sig' });
/**
 * A login starts only after earlier steps and the media wipe, so tests wait until it is really
 * held before they answer it.
 */
const asked = () => vi.waitFor(() => expect(service.isAsked()).toBe(true));

beforeEach(async () => {
  // Switched off before the logout, so the next test starts with a service that answers at once.
  Object.assign(service, { isSlow: false, isRefusing: false });
  await logoutTencentIM();
  // Cleared last, because the logout itself can write a wipe into the log.
  service.log.length = 0;
});

describe('signing in', () => {
  it('happens once for the same credentials, and one after another for others', async () => {
    service.isSlow = true;
    const [ann, again, bo] = [
      ensureImLogin(as('ann')),
      ensureImLogin(as('ann')),
      ensureImLogin(as('bo')),
    ];
    // The same promise, not just an equal outcome: the second call must start nothing.
    expect(again).toBe(ann);
    await asked();
    // Bo was asked for at the same time but leaves no trace yet, as his turn comes after Ann's.
    expect(service.log).toEqual(['wipe all but ann', 'login ann']);
    service.answer();
    await ann;
    await asked();
    service.answer();
    await bo;
    expect(service.log.slice(2)).toEqual([
      'engine ann',
      'wipe all but bo',
      'login bo',
      'engine bo',
    ]);
    // A finished login stays current, so asking again with the same credentials gives the old
    // promise.
    expect(ensureImLogin(as('bo'))).toBe(bo);
  });

  it('can be tried again after a failure', async () => {
    service.isRefusing = true;
    await expect(ensureImLogin(as('ann'))).rejects.toThrow('refused');
    // A failed login must be forgotten, or the next try with the same credentials would get the
    // old rejection.
    expect(getImLoginPromise()).toBeNull();
    service.isRefusing = false;
    await ensureImLogin(as('ann'));
    expect(service.user).toBe('ann');
  });
});

describe('signing out', () => {
  it('wins over a login under way and over one that waits, and leaves a newer one alone', async () => {
    service.isSlow = true;
    const [running, waiting] = [ensureImLogin(as('ann')), ensureImLogin(as('bo'))];
    await asked();
    // Ann is held inside her login and Bo still waits in the queue, so this one logout meets both
    // stages.
    await logoutTencentIM();
    const newer = ensureImLogin(as('cy'));
    service.answer();
    // Both resolve although neither lasts: a login that was overtaken ends quietly and doesn't
    // reject.
    await Promise.all([running, waiting]);
    await asked();
    service.answer();
    await newer;
    expect(service.user).toBe('cy');
    // Ann's login did finish in the service, but it must be undone before the engine joins.
    expect(service.log).not.toContain('engine ann');
    expect(service.log).not.toContain('login bo');
    expect(service.log.at(-1)).toBe('engine cy');
  });

  it('removes the media of whoever was signed in', async () => {
    await ensureImLogin(as('ann'));
    await logoutTencentIM();
    // The user's id has to be read before the engines log out, since the fake forgets it then.
    expect(service.log.at(-1)).toBe('wipe ann');
  });
});

describe('an operation on the chat service', () => {
  beforeEach(() => void vi.useFakeTimers());

  it('ends with the name of what took too long', async () => {
    // Makes the fake hand out a chat object without going through a login.
    service.user = 'ann';
    const run = withIMAction({
      actionName: 'join',
      run: () => new Promise(() => {}),
      timeoutMs: 1,
    });
    // The expectation is attached before the clock moves, so the rejection never goes unhandled.
    const failure = expect(run).rejects.toThrow('join_TIMEOUT');
    // The clock moves 500 ms in all, though timeoutMs is 1; by then the run must have failed.
    await vi.advanceTimersByTimeAsync(499);
    await vi.advanceTimersByTimeAsync(1);
    await failure;
  });

  it('does not begin before the service is ready', async () => {
    // Never ready, and its on() drops the listener, so only the time limit can end the wait.
    const chat = { isReady: () => false, on: () => {}, off: () => {} } as never;
    const waiting = expect(waitForIMReady(chat, 1000)).rejects.toThrow('IM_NOT_READY');
    await vi.advanceTimersByTimeAsync(1000);
    await waiting;
    // With a limit of 0 it must fail without the clock being moved.
    await expect(waitForIMReady(chat, 0)).rejects.toThrow('IM_NOT_READY');
  });
});

it('tells of a kick that came before anybody listened, once', async () => {
  await ensureImLogin(as('maya'));
  service.kick({ data: { type: 'multipleDevice' } });
  const heard: (string | undefined)[] = [];
  // Subscribing hands over the missed kick at once, and the trailing call unsubscribes straight
  // away. The second subscriber gets nothing because the first has used it up.
  subscribeImKickedOut((kind) => heard.push(kind))();
  subscribeImKickedOut((kind) => heard.push(kind))();
  expect(heard).toEqual(['multipleDevice']);
});
