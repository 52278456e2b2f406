export { buildChatConversationID, isSystemImConversation } from '@/foundation/chat/conversationIds';
