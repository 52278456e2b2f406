import { handleCallMessages } from '@/calls/signals/callSignals';
import { getImLoginPromise } from '@/chat/session/imSession';
import { withEveryChat } from '@/foundation/chat/chatClient';
import { isLiveKitCallEnabled } from '@/foundation/config/appConfig';
import type { IMChat } from '@/platform/im/client/chat.types';
import { TUICallKit } from '@/platform/rooms/callKit';
import {
  isCallKitDisabledOnThisPlatform,
  markCallKitDisabled,
  markCallKitFailed,
  markCallKitLoggedOut,
  markCallKitReady,
} from './callKitLoginState';

async function loginTUICallKitIfEnabled(chat: IMChat, isCurrent: () => boolean): Promise<void> {
  if (isCallKitDisabledOnThisPlatform()) return markCallKitDisabled();
  try {
    const signedIn = getImLoginPromise();
    await TUICallKit.login({ chat, signedIn, onMessages: handleCallMessages });
    if (isCurrent()) markCallKitReady();
  } catch (error) {
    console.warn('[TUICallKit] login failed:', error);
    if (isCurrent()) markCallKitFailed(error instanceof Error ? error.message : 'login failed');
  }
}

/** Signs in to the call kit with each sign-in to the chat service, in builds that call through it. */
export function followCallKit(): (() => void) | undefined {
  if (isLiveKitCallEnabled()) return undefined;
  return withEveryChat((chat) => {
    let isCurrent = true;
    void loginTUICallKitIfEnabled(chat, () => isCurrent);
    return () => {
      isCurrent = false;
      TUICallKit.logout();
      markCallKitLoggedOut();
    };
  });
}
