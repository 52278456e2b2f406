import { withIMAction } from '@/foundation/chat/chatService';

export const blockUser = (userID: string) =>
  withIMAction({
    actionName: 'block-user',
    run: (chat) => chat.addToBlacklist({ userIDList: [userID] }),
  });

export const unblockUser = (userID: string) =>
  withIMAction({
    actionName: 'unblock-user',
    run: (chat) => chat.removeFromBlacklist({ userIDList: [userID] }),
  });
