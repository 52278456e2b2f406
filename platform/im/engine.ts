import { openChat } from './client/openChat';
import { isOwnFile } from '@/platform/config/ownFile';
import { stickerUrl } from './stickers';
import { isInForeground, onForeground } from '@/platform/device/appState';
import { createEngine } from './engine/createEngine';

/** The engine of the account that is signed in on this device. */
export const TUIChatEngine = createEngine(openChat, {
  isSomebodyHere: isInForeground,
  onReturn: onForeground,
  stickerUrl,
  isOwnFile,
});
export const TUIStore = TUIChatEngine.store;
export const TUIChatService = TUIChatEngine.chatService;
export const TUIConversationService = TUIChatEngine.conversationService;
export const TUIGroupService = TUIChatEngine.groupService;
export const TUIUserService = TUIChatEngine.userService;
export const TUITranslateService = TUIChatEngine.translateService;
