import * as z from 'zod/mini';
import { infiniteQueryOptions, type InfiniteData } from '@tanstack/react-query';
import { errorReason } from '@/foundation/errors/errorReason';
import { queryClient } from '@/foundation/query/queryClient';
import { flag, id, listOf, text } from '@/foundation/schemas/schemas';
import { apiError } from '@/foundation/api/apiError';
import { api } from '@/foundation/api/client';
import { confirmedDeletion } from '@/foundation/api/confirmedChange';
import { references } from './answers';
import { serviceBase } from './assistantCalls';

const PAGE = 30;

const historyMessage = z.object({
  id: z.catch(id, ''),
  role: z.enum(['user', 'assistant']),
  content: text,
  references,
  experimental_attachments: listOf(z.object({ url: text, name: text, contentType: text })),
});
export type ChatHistoryMessage = z.infer<typeof historyMessage>;

const summary = z.object({ id, title: text, createdAt: text });
export type ChatHistorySummary = z.infer<typeof summary>;

const historyPage = z.object({ chats: listOf(summary), hasMore: flag });
const historyDetail = z.object({ id, messages: listOf(historyMessage) });

/** Too many requests are told in the words that the assistant has for them. */
function retold(error: unknown): never {
  if (errorReason(error) !== 'tooOften') throw error;
  throw apiError(429, 'aiAssistant.errorRateLimit', { reason: 'refused' });
}

export const chatHistoryKey = ['assistant', 'history'] as const;

/** The chats with these words, or the newest ones; only a search has further pages. */
export const chatHistoryQuery = (words: string) =>
  infiniteQueryOptions({
    queryKey: [...chatHistoryKey, words],
    queryFn: ({ pageParam, signal }) =>
      api
        .get(words ? '/api/nest/chat-history/search' : '/api/nest/chat-history', {
          base: serviceBase(),
          read: historyPage,
          failed: 'aiAssistant.historyLoadFailed',
          query: { q: words, limit: PAGE, starting_after: pageParam },
          signal,
        })
        .catch(retold),
    initialPageParam: '',
    getNextPageParam: ({ chats, hasMore }) =>
      (words && hasMore && chats.at(-1)?.createdAt) || undefined,
    staleTime: 0,
  });

export const getChatHistoryDetail = (chatId: string) =>
  api.get(`/api/nest/chat-history/${encodeURIComponent(chatId)}`, {
    base: serviceBase(),
    read: historyDetail,
    failed: 'aiAssistant.historyOpenFailed',
  });

/** The chat leaves the lists at once, also when they can't be read again. */
export async function deleteChatHistory(chatId: string): Promise<void> {
  await confirmedDeletion(() =>
    api.delete('/api/nest/chat/session', {
      base: serviceBase(),
      failed: 'aiAssistant.historyDeleteFailed',
      query: { id: chatId },
    }),
  );
  queryClient.setQueriesData<InfiniteData<z.infer<typeof historyPage>>>(
    { queryKey: chatHistoryKey },
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page) => ({
          ...page,
          chats: page.chats.filter(({ id: one }) => one !== chatId),
        })),
      },
  );
  void queryClient.invalidateQueries({ queryKey: chatHistoryKey });
}
