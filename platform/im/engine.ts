import { openChat } from './openChat';
import { createEngine } from './createEngine';

/** The engine of the account that is signed in on this device. */
export const TUIChatEngine = createEngine(openChat);
export const TUIStore = TUIChatEngine.store;
export const TUIChatService = TUIChatEngine.chatService;
export const TUIConversationService = TUIChatEngine.conversationService;
export const TUIGroupService = TUIChatEngine.groupService;
export const TUIUserService = TUIChatEngine.userService;
export const TUITranslateService = TUIChatEngine.translateService;
