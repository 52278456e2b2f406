import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { whileSignedIn } from '@/foundation/session/perAccount';
import type { ImCredentials } from '@/foundation/session/session.types';
import { getPushService } from '@/platform/push/push';
import {
  loadMessageNotificationModeFromStorage,
  modeInForce,
  notificationChoice,
} from './notificationMode';
import {
  installTencentPushListeners,
  registerTencentPushForIMUser,
  unregisterTencentPush,
} from './pushRegistration';
import { openTappedChat } from './tappedNotification';

function registerPush({ sdkAppId: imSDKAppID, userId: userID }: ImCredentials): () => void {
  const isHere = whileSignedIn();
  let isActive = true;
  const isWanted = () => isActive && isHere();
  const end = installTencentPushListeners({
    onNotificationClicked: (text, source) => void openTappedChat(text, source, isWanted),
  });
  registerTencentPushForIMUser({ imSDKAppID, userID }).then(
    (result) => {
      if (!isWanted()) return;
      if (result.status === 'skipped') {
        console.warn('[Push] 云 Push 注册已跳过:', result.reason);
        return;
      }
      const { notificationPermission, registrationID } = result;
      console.info('[Push] 云 Push 注册成功', { notificationPermission, hasID: !!registrationID });
    },
    (error: unknown) => isWanted() && console.warn('[Push] 云 Push 注册失败:', error),
  );
  return () => {
    isActive = false;
    end();
  };
}

/**
 * Registers this device for push notifications and opens the chat of a tapped one. Whoever wants to hear of no messages
 * stays registered where calls come this way, too: they ring whatever the user's settings say.
 */
export function followPush(): (() => void) | undefined {
  const im = currentAuthRef.current?.im;
  if (!im) return undefined;
  let stopListening = () => {};
  const begin = () => {
    stopListening();
    stopListening = () => {};
    const choice = notificationChoice.get();
    if (!choice) return;
    const isLoud = modeInForce(choice) === 'receive_and_notify';
    const service = getPushService();
    service?.showMessages(isLoud);
    // A chat service that hasn't taken the choice would go on sending messages to the closed app, too.
    const bringsOnlyCalls = service?.bringsCalls && !choice.isOnlyHere;
    if (isLoud || bringsOnlyCalls) stopListening = registerPush(im);
    else {
      unregisterTencentPush().catch((error: unknown) => console.warn('[Push] not ended', error));
    }
  };
  begin();
  const stopFollowing = notificationChoice.subscribe(begin);
  void loadMessageNotificationModeFromStorage();
  return () => {
    stopFollowing();
    stopListening();
  };
}
