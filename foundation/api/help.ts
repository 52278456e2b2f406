import * as z from 'zod/mini';
import { maybeText } from '@/foundation/schemas/schemas';
import { api } from './client';

const PATIENCE_MS = 8000;

/** What Vorna's help says to a question; null where it says nothing. Some services have no help at all. */
export const answerOfHelp = async (question: string): Promise<string | null> => {
  const { answer } = await api.post(
    '/api/support/answer',
    { question },
    { read: z.object({ answer: maybeText }), failed: 'failure.request', limitMs: PATIENCE_MS },
  );
  return answer;
};
