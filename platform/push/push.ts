import { NativeModules } from 'react-native';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { askPermission, hasPermission } from '@/platform/notifications/permission';
import type { PushEvents, PushService } from './push.types';

/** The push vendor's module, as a build that contains it registers it. */
interface TencentCloudPush {
  setRegistrationID(id: string, done: () => void): void;
  registerPush(
    appId: number,
    appKey: string,
    ok: () => void,
    fail: (code: number, message: string) => void,
  ): void;
  getRegistrationID(done: (id?: string) => void): void;
  unRegisterPush(ok: () => void, fail: (code: number, message: string) => void): void;
  disablePostNotificationInForeground(disable: boolean): void;
  getNotificationExtInfo(done: (text?: string) => void): void;
  addPushListener(event: string, listener: (data: never) => void): void;
  removePushListener(event: string, listener: (data: never) => void): void;
}

const STEP_LIMIT_MS = 15_000;

type Fail = (code: number, message: string) => void;

function step<T = void>(
  name: string,
  start: (ok: (value: T) => void, fail: Fail) => void,
): Promise<T> {
  const label = `TENCENT_PUSH_${name}`;
  const outcome = new Promise<T>((resolve, reject) => {
    start(resolve, (code, message) => reject(new Error(`${label}_FAILED:${code}:${message}`)));
  });
  return withTimeout(outcome, STEP_LIMIT_MS, () => new Error(`${label}_TIMEOUT`));
}

/** Undefined in a build without the push vendor's module. */
export function getPushService(): PushService | undefined {
  const native = NativeModules.TencentCloudPush as TencentCloudPush | undefined;
  if (!native) return undefined;
  return {
    hasPermission,
    askPermission,
    setRegistrationID: (id) =>
      step('SET_REGISTRATION_ID', (ok) => native.setRegistrationID(id, () => ok())),
    register: (appId, appKey) =>
      step('REGISTER', (ok, fail) => native.registerPush(appId, appKey, () => ok(), fail)),
    getRegistrationID: () =>
      step('GET_REGISTRATION_ID', (ok) =>
        native.getRegistrationID((id) => ok(String(id ?? '').trim())),
      ),
    unregister: () => step('UNREGISTER', (ok, fail) => native.unRegisterPush(() => ok(), fail)),
    stayQuietInForeground: () => native.disablePostNotificationInForeground(true),
    getLaunchText: () =>
      new Promise((resolve) => native.getNotificationExtInfo((text) => resolve(text ?? ''))),
    subscribe<E extends keyof PushEvents>(event: E, listener: (data: PushEvents[E]) => void) {
      native.addPushListener(event, listener);
      return () => native.removePushListener(event, listener);
    },
  };
}
