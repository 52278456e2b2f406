import { createContext, use, useEffect, useLayoutEffect, useState, type ReactNode } from 'react';
import { useStore, type Store } from '@/foundation/flow/store';
import { createChatState, type ChatContextValue, type ChatProperties } from './chatState';

export type { ChatContextValue } from './chatState';

const ChatContext = createContext<Store<ChatContextValue> | null>(null);

/**
 * The state that the components of an open chat share. With `select` a component renders again only when its own part
 * changes, so that a new message costs one row and not all.
 */
export function useChatContext(): ChatContextValue;
export function useChatContext<Part>(select: (chat: ChatContextValue) => Part): Part;
export function useChatContext<Part>(select?: (chat: ChatContextValue) => Part) {
  const chat = use(ChatContext);
  if (!chat) throw new Error('useChatContext must be used within a ChatProvider');
  return useStore<ChatContextValue, Part | ChatContextValue>(chat, select ?? ((value) => value));
}

export function ChatProvider({
  children,
  ...properties
}: ChatProperties & { children: ReactNode }) {
  const [chat] = useState(() => createChatState(properties));
  useEffect(() => chat.follow(), [chat]);
  // No dependencies needed: `change` does nothing when all properties are the same.
  useLayoutEffect(() => chat.change(properties));
  return <ChatContext value={chat.store}>{children}</ChatContext>;
}
