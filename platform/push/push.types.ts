import type { PushPermission } from '@/platform/notifications/permission.types';

export interface PushEvents {
  /** The data of the tapped notification, which names the conversation to open. */
  notification_clicked: string;
  message_received: unknown;
  message_revoked: string;
}

/** Brings messages to this device while the app is not on screen. Each step ends within 15 s. */
export interface PushService {
  /** Whether the system shows this app's notifications now. */
  hasPermission(): Promise<boolean>;
  /** Asks the user where the system wants that. */
  askPermission(): Promise<PushPermission>;
  /** The name under which this device is to be reached. */
  setRegistrationID(id: string): Promise<void>;
  register(appId: number, appKey: string): Promise<void>;
  /** "" when the service gives none. */
  getRegistrationID(): Promise<string>;
  unregister(): Promise<void>;
  /** Whether calls reach a closed app this way, too, and thus also people who want to hear of no messages. */
  bringsCalls: boolean;
  /** Whether messages show notifications; calls do so in any case. */
  showMessages(isWanted: boolean): void;
  /** Messages show no notification while the app is on screen. */
  stayQuietInForeground(): void;
  /** The data of the notification that started the app; "" after any other start. */
  getLaunchText(): Promise<string>;
  subscribe<E extends keyof PushEvents>(
    event: E,
    listener: (data: PushEvents[E]) => void,
  ): () => void;
}
