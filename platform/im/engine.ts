import { openChat } from './client/openChat';
import { isOwnFile } from '@/platform/config/ownFile';
import { stickerUrl } from './stickers';
import { isInForeground, onForeground } from '@/platform/device/appState';
import { createEngine } from './engine/createEngine';

/**
 * The tap on a notification brings the app to the front, and may be told of only after that. Until then, nobody has seen
 * the chat that lay open.
 */
const TAP_IS_TOLD_MS = 500;
let arriving: ReturnType<typeof setTimeout> | undefined;

/** The engine of the account that is signed in on this device. */
export const TUIChatEngine = createEngine(openChat, {
  isSomebodyHere: () => isInForeground() && !arriving,
  onReturn: (listener) =>
    onForeground(() => {
      clearTimeout(arriving);
      arriving = setTimeout(() => {
        arriving = undefined;
        listener();
      }, TAP_IS_TOLD_MS);
    }),
  stickerUrl,
  isOwnFile,
});
export const TUIStore = TUIChatEngine.store;
export const TUIChatService = TUIChatEngine.chatService;
export const TUIConversationService = TUIChatEngine.conversationService;
export const TUIGroupService = TUIChatEngine.groupService;
export const TUIUserService = TUIChatEngine.userService;
export const TUITranslateService = TUIChatEngine.translateService;
