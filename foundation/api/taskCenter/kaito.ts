/*
 * Creates the code for linking a Kaito account and reads whether the link exists.
 */
import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { flag, id, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { readOptions, taskPath, taskCenterKey } from './taskCalls';

/**
 * `ttlSec` is coerced, so "300" becomes 300; an unreadable value becomes 0, which callers can't
 * tell from a sent 0.
 */
const kaitoCode = z.object({ code: id, ttlSec: z.catch(z.coerce.number(), 0), expiresAt: text });
export const createKaitoConnectCode = () =>
  api.post(
    taskPath('kaito/connect-code'),
    {},
    { ...readOptions(kaitoCode), failed: 'taskCenter.kaito.mintFailed' },
  );
export const kaitoLinkQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'kaito'],
    queryFn: ({ signal }) =>
      api.get(taskPath('kaito/link-status'), {
        ...readOptions(z.object({ linked: flag })),
        signal,
      }),
    // People link their accounts in another window and come back.
    refetchOnWindowFocus: 'always',
  });
