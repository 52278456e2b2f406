import { beforeEach, describe, expect, it, vi } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { PushService } from '@/platform/push/push.types';
import { enterAs } from '@/tests/enterAs';
import { followPush } from './followPush';
import { saveNotificationChoice, type MessageNotificationMode } from './notificationMode';
import {
  endPushOnceOnline,
  installTencentPushListeners,
  registerTencentPushForIMUser,
  unregisterTencentPush,
} from './pushRegistration';
import { parseTencentPushConversationTarget } from './pushTarget';

vi.hoisted(() => {
  window.__VORNA_APP_CONFIG__ = { TENCENT_PUSH_SDK_APP_ID: 14, TENCENT_PUSH_APP_KEY: 'key' };
});

const phone = vi.hoisted(() => {
  const state = {
    steps: [] as string[],
    launch: '',
    tap: (_text: string) => {},
    hold: [] as (() => void)[],
    isOnline: true,
  };
  const service: PushService = {
    hasPermission: async () => true,
    askPermission: async () => 'granted',
    setRegistrationID: async (id) => void state.steps.push(`name ${id}`),
    register: () =>
      new Promise((resolve) => {
        state.steps.push('register');
        state.hold.push(resolve);
      }),
    getRegistrationID: async () => '',
    async unregister() {
      state.steps.push('unregister');
      if (!state.isOnline) throw new Error('no network');
    },
    bringsCalls: true,
    showMessages: (isWanted) => void state.steps.push(`messages ${isWanted ? 'shown' : 'quiet'}`),
    stayQuietInForeground: () => {},
    getLaunchText: async () => state.launch,
    subscribe(event, listener) {
      if (event === 'notification_clicked') state.tap = listener as (text: string) => void;
      return () => {};
    },
  };
  return Object.assign(state, { service });
});
vi.mock('@/platform/push/push', () => ({ getPushService: () => phone.service }));

const register = (userID: string) => registerTencentPushForIMUser({ imSDKAppID: 14, userID });
const answered = async () => {
  await vi.waitFor(() => expect(phone.hold).not.toHaveLength(0));
  phone.hold.shift()?.();
};

beforeEach(async () => {
  phone.steps.length = 0;
  await unregisterTencentPush();
  await vi.waitFor(() => expect(phone.steps).toEqual(['unregister']));
  phone.steps.length = 0;
});

describe('push registration', () => {
  it('is shared by callers for one user, and never answers for another', async () => {
    const [ann, annAgain, bo] = [register('ann'), register('ann'), register('bo')];
    await answered();
    await answered();
    const ids = (await Promise.all([ann, annAgain, bo])).map(
      (result) => 'registrationID' in result && result.registrationID,
    );
    expect(ids).toEqual(['ann', 'ann', 'bo']);
    expect(phone.steps).toEqual(['name ann', 'register', 'unregister', 'name bo', 'register']);
    expect(await register('bo')).toMatchObject({ notificationPermission: 'not-required' });
  });

  it('does not outlive the sign-out that came meanwhile', async () => {
    const late = register('ann').catch((error: Error) => error.message);
    await vi.waitFor(() => expect(phone.hold).toHaveLength(1));
    await unregisterTencentPush();
    await vi.waitFor(() => expect(phone.steps).toHaveLength(3));
    const next = register('ann');
    await answered();
    expect(await late).toBe('TENCENT_PUSH_REGISTER_SUPERSEDED');
    await answered();
    expect(await next).toMatchObject({ status: 'registered' });
    const steps = ['name ann', 'register', 'unregister'];
    expect(phone.steps).toEqual([...steps, 'unregister', 'name ann', 'register']);
  });

  it('ends after a sign-out without a network as soon as there is one, and once', async () => {
    phone.isOnline = false;
    await unregisterTencentPush();
    await vi.waitFor(() => expect(phone.steps).toHaveLength(1));
    phone.isOnline = true;
    const stop = endPushOnceOnline();
    await vi.waitFor(() => expect(phone.steps).toHaveLength(2));
    window.dispatchEvent(new Event('online'));
    const next = register('bo');
    await answered();
    await next;
    expect(phone.steps).toEqual(['unregister', 'unregister', 'name bo', 'register']);
    stop();
  });

  it('is skipped for another chat service', async () => {
    const result = await registerTencentPushForIMUser({ imSDKAppID: 15, userID: 'ann' });
    expect(result).toEqual({ status: 'skipped', reason: 'sdk-app-id-mismatch' });
  });
});

it.each<[MessageNotificationMode, boolean, string, isOnlyHere?: boolean]>([
  ['receive_and_notify', true, 'messages shown, name ann, register'],
  ['receive_not_notify', true, 'messages quiet, name ann, register'],
  ['not_receive', true, 'messages quiet, name ann, register'],
  ['not_receive', true, 'messages quiet, unregister', true],
  ['receive_and_notify', false, 'messages shown, name ann, register'],
  ['not_receive', false, 'messages quiet, unregister'],
])('mode %s, on a device with calls (%j): %s', async (mode, bringsCalls, steps, isOnlyHere) => {
  phone.service.bringsCalls = bringsCalls;
  enterAs('ann');
  if (currentAuthRef.current) currentAuthRef.current.im.sdkAppId = 14;
  await saveNotificationChoice({ mode, isOn: true, isOnlyHere });
  const end = followPush();
  await vi.waitFor(() => expect(phone.steps.join(', ')).toBe(steps));
  phone.hold.shift()?.();
  end?.();
  enterAs(null);
});

it('one tap opens one chat, however often the system tells of it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  phone.launch = ' first ';
  const opened: string[] = [];
  installTencentPushListeners({
    onNotificationClicked: (text, source) => opened.push(`${text} ${source}`),
  });
  await Promise.resolve();
  phone.tap('first');
  phone.tap('second');
  vi.setSystemTime(Date.now() + 3000);
  phone.tap('second');
  expect(opened).toEqual(['first launch', 'second listener', 'second listener']);
  vi.useRealTimers();
});

const wrap = (keys: string[], inner: object): object =>
  keys.reduceRight<object>((value, key) => ({ [key]: JSON.stringify(value) }), inner);

it.each([
  [{ ext: '{"conversationID":"C2Cu1"}' }, 'C2Cu1'],
  ['{"data":{"groupID":" g7 "}}', 'GROUPg7'],
  [{ userID: 'u2', conversationType: 2 }, 'GROUPu2'],
  [{ conversationID: 'u3', type: 'conv_c2c' }, 'C2Cu3'],
  [wrap(['customData', 'payload', 'data'], { userID: 'u4' }), 'C2Cu4'],
  [wrap(['customData', 'payload', 'data', 'ext'], { userID: 'u5' }), undefined],
  [{ conversationID: 'abc' }, undefined],
  [{ conversationID: 'GROUP  ' }, undefined],
  ['not json', undefined],
])('a notification with %j opens %s', (ext, conversationID) => {
  expect(parseTencentPushConversationTarget(ext)?.conversationID).toBe(conversationID);
});
