import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { getApiBaseUrl } from '@/foundation/api/transport';
import type { AiChatAttachment } from './files';

export interface SharedTurn {
  q: string;
  a: string;
  attachments?: readonly AiChatAttachment[];
}

/** Gives the address under which everybody can read these turns. */
export async function createAiShare(chatId: string, turns: readonly SharedTurn[]): Promise<string> {
  const share = { chatId, turns: turns.map(({ q, a, attachments }) => ({ q, a, attachments })) };
  const { url } = await api.post('/api/ai/share', share, {
    read: z.object({ url: z.string().check(z.minLength(1)) }),
    failed: 'aiAssistant.shareFailed',
  });
  return url.startsWith('/') ? getApiBaseUrl() + url : url;
}
