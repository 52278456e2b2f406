import { serialQueue } from '@/foundation/flow/serialQueue';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { getPushSettings } from '@/foundation/config/appConfig';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { anyText, deviceRecord } from '@/foundation/storage/storedRecord';
import { onNetworkChange } from '@/platform/device/network';
import { getPushService } from '@/platform/push/push';
import type { PushPermission } from '@/platform/notifications/permission.types';
import type { PushEvents, PushService } from '@/platform/push/push.types';

export type PushRegistrationResult =
  | { status: 'registered'; registrationID: string; notificationPermission: PushPermission }
  | {
      status: 'skipped';
      reason: 'not-configured' | 'native-module-unavailable' | 'sdk-app-id-mismatch';
    };

/** A tap is told once, though it may come both as the start of the app and as an event. */
const SAME_TAP_MS = 3000;

const settings = getPushSettings();
let hasToldMissingSettings = false;

let registered: { userID: string; registrationID: string } | null = null;
/** Incremented with every sign-out: registrations that were begun before it must not last. */
let generation = 0;
const enqueue = serialQueue();

/** Set when a user signs out while this device is still registered for them; unregistering needs a network. */
const owedEnd = deviceRecord('vorna_push_owed_end', anyText);
const endInTurn = serialQueue();
let ends = 0;

const endOwed = (service: PushService) =>
  endInTurn(async () => {
    const owed = await owedEnd.read();
    if (!owed) return;
    await service.unregister();
    // The next sign-out may have come meanwhile.
    await owedEnd.update((now) => (now === owed ? undefined : now));
  });
const notEnded = (error: unknown) => console.warn('[Push] not ended, will be tried again', error);

async function end(service: PushService): Promise<void> {
  // A unique value, so that a run that is under way doesn't settle this request, too.
  await owedEnd.write(`${Date.now()} ${(ends += 1)}`);
  // Without a network it takes long, and a sign-out doesn't wait for it.
  endOwed(service).catch(notEnded);
}

/**
 * From the start of the app on, so that a user who signed out offline gets no more notifications once there is a
 * network.
 */
export function endPushOnceOnline(): () => void {
  const service = getPushService();
  if (!service) return () => {};
  const tryNow = () => {
    if (!currentAuthRef.current) endOwed(service).catch(notEnded);
  };
  tryNow();
  return onNetworkChange(tryNow);
}

async function register(
  service: PushService,
  { appId, appKey }: NonNullable<typeof settings>,
  userID: string,
): Promise<PushRegistrationResult> {
  if (registered) await end(service);
  registered = null;
  // If this fails, the next step still takes the device over from the last account.
  await endOwed(service).catch(notEnded);
  const notificationPermission = await service.askPermission();
  await service.setRegistrationID(userID);
  await service.register(appId, appKey);
  service.stayQuietInForeground();
  const registrationID = (await service.getRegistrationID()) || userID;
  registered = { userID, registrationID };
  return { status: 'registered', registrationID, notificationPermission };
}

/** Callers for the same user share a registration; different users take their turns. */
const registerInTurn = singleFlight(
  (service: PushService, given: NonNullable<typeof settings>, userID: string, own: number) =>
    enqueue(async () => {
      const superseded = () => new Error('TENCENT_PUSH_REGISTER_SUPERSEDED');
      if (own !== generation) throw superseded();
      const result = await register(service, given, userID);
      if (own === generation) return result;
      // The user has signed out meanwhile: this device must not stay registered for them.
      registered = null;
      await end(service);
      throw superseded();
    }),
  (_service, _given, userID, own) => `${own}:${userID}`,
);

/** Lets messages reach this device while the app is not on screen. */
export async function registerTencentPushForIMUser(request: {
  imSDKAppID: number;
  userID: string;
}): Promise<PushRegistrationResult> {
  const userID = request.userID.trim();
  if (!settings) {
    if (!hasToldMissingSettings) console.warn('[Push] 云 Push 尚未配置，已跳过注册');
    hasToldMissingSettings = true;
    return { status: 'skipped', reason: 'not-configured' };
  }
  const service = getPushService();
  if (!service) return { status: 'skipped', reason: 'native-module-unavailable' };
  if (request.imSDKAppID !== settings.appId) {
    console.warn('[Push] Push SDKAppID 与当前 IM SDKAppID 不一致，已跳过注册');
    return { status: 'skipped', reason: 'sdk-app-id-mismatch' };
  }
  if (registered?.userID === userID) {
    const { registrationID } = registered;
    return { status: 'registered', registrationID, notificationPermission: 'not-required' };
  }
  return registerInTurn(service, settings, userID, generation);
}

export async function unregisterTencentPush(): Promise<void> {
  generation += 1;
  registered = null;
  const service = getPushService();
  if (service) await end(service);
}

interface PushListeners {
  /** "launch" when the tap started the app. */
  onNotificationClicked?(text: string, source: 'listener' | 'launch'): void;
  onMessageReceived?(data: PushEvents['message_received']): void;
  onMessageRevoked?(id: string): void;
}

export function installTencentPushListeners(listeners: PushListeners): () => void {
  const service = getPushService();
  if (!service) return () => {};
  let last = { text: '', at: 0 };
  const onTap = (data: unknown, source: 'listener' | 'launch') => {
    const text = typeof data === 'string' ? data.trim() : '';
    const now = Date.now();
    if (!text || (text === last.text && now - last.at < SAME_TAP_MS)) return;
    last = { text, at: now };
    listeners.onNotificationClicked?.(text, source);
  };
  const ends = [
    service.subscribe('notification_clicked', (text) => onTap(text, 'listener')),
    service.subscribe('message_received', (data) => listeners.onMessageReceived?.(data)),
    service.subscribe('message_revoked', (id) => listeners.onMessageRevoked?.(id.trim())),
  ];
  void service.getLaunchText().then((text) => onTap(text, 'launch'));
  return () => ends.forEach((end) => end());
}
