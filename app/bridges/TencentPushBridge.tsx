/*
 * Ties push registration to the signed-in IM user and the chosen notification mode. The stored
 * mode is loaded on mount and arrives through the store, which starts the second effect. That
 * effect either unregisters, or installs the tap listeners and then registers.
 */
import { useEffect } from 'react';
import {
  loadMessageNotificationModeFromStorage,
  messageNotificationMode,
} from '@/chat/session/notificationMode';
import {
  installTencentPushListeners,
  registerTencentPushForIMUser,
  unregisterTencentPush,
} from '@/chat/session/pushRegistration';
import { useStore } from '@/foundation/flow/store';
import { useAuth } from '@/foundation/session/AuthProvider';
import { openTappedChat } from './tappedNotification';

/** Lets messages reach this user's device, and opens the chat whose notification they tap. */
export function TencentPushBridge() {
  const { auth } = useAuth();
  const imSDKAppID = auth?.im.sdkAppId;
  const userID = auth?.im.userId;
  const mode = useStore(messageNotificationMode);
  useEffect(() => void loadMessageNotificationModeFromStorage(), []);
  useEffect(() => {
    // Until a mode is known, push is neither registered nor ended.
    if (!imSDKAppID || !userID || !mode) return undefined;
    if (mode !== 'receive_and_notify') {
      unregisterTencentPush().catch((error: unknown) => console.warn('[Push] not ended', error));
      return undefined;
    }
    // Belongs to this one run of the effect. After cleanup it is false, so a registration that
    // finishes late logs nothing, and a tap still being handled can ask whether its session is
    // current.
    let isActive = true;
    const end = installTencentPushListeners({
      onNotificationClicked: (text, source) => void openTappedChat(text, source, () => isActive),
    });
    registerTencentPushForIMUser({ imSDKAppID, userID }).then(
      (result) => {
        if (!isActive) return;
        if (result.status === 'skipped') {
          console.warn('[Push] 云 Push 注册已跳过:', result.reason);
          return;
        }
        const { notificationPermission, registrationID } = result;
        console.info('[Push] 云 Push 注册成功', {
          notificationPermission,
          hasID: !!registrationID,
        });
      },
      (error: unknown) => isActive && console.warn('[Push] 云 Push 注册失败:', error),
    );
    return () => {
      isActive = false;
      end();
    };
  }, [imSDKAppID, userID, mode]);
  return null;
}
