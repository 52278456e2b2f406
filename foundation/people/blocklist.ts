import { withIMChange } from '@/foundation/chat/chatClient';

export const blockUser = (userID: string) =>
  withIMChange((chat) => chat.addToBlacklist({ userIDList: [userID] }));

export const unblockUser = (userID: string) =>
  withIMChange((chat) => chat.removeFromBlacklist({ userIDList: [userID] }));
