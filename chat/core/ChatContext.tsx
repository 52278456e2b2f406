import { createContext, use, useEffect, useLayoutEffect, useState, type ReactNode } from 'react';
import { useStore, type Store } from '@/foundation/flow/store';
import { createChatState, type ChatContextValue, type ChatProperties } from './chatState';

export type { ChatContextValue } from './chatState';

const ChatContext = createContext<Store<ChatContextValue> | null>(null);

/**
 * What the pieces of an open chat share. With `select` a component draws again only when its own
 * part changes: rows ask for what they need, so that a new message costs one row and not all.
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
  // Without a list of dependencies: `change` tells nobody when all is as before.
  useLayoutEffect(() => chat.change(properties));
  return <ChatContext value={chat.store}>{children}</ChatContext>;
}
