/*
 * Describes the tasks for interacting with others and the designated accounts, and builds the
 * query that reads them. The types of a single task and account are taken from the schema, so they
 * follow its changes.
 */
import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { count, flag, id, listOf, maybeNumber, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { readOptions, taskPath, taskCenterKey } from './taskCalls';

/**
 * A malformed `budget` becomes 0 of 0 instead of failing the answer, so a cap of 0 doesn't prove
 * that the server sent one.
 */
const interaction = z.object({
  enabled: flag,
  tasks: listOf(
    z.object({
      taskCode: text,
      enabled: flag,
      /** Null where nothing limits it. */
      dailyLimit: maybeNumber,
      todayCount: count,
      points: count,
      lottery: flag,
    }),
  ),
  designatedAccounts: listOf(
    z.object({ userId: id, enabled: flag, points: count, rewardStatus: text, followed: flag }),
  ),
  pausedToday: flag,
  riskFlagged: flag,
  budget: z.catch(z.object({ used: count, cap: count }), { used: 0, cap: 0 }),
});
export type TaskCenterInteraction = z.infer<typeof interaction>;
export type TaskCenterInteractionTask = TaskCenterInteraction['tasks'][number];
export type TaskCenterDesignatedAccount = TaskCenterInteraction['designatedAccounts'][number];

export const taskCenterInteractionQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'interaction'],
    queryFn: ({ signal }) =>
      api.get(taskPath('interaction'), { ...readOptions(interaction), signal }),
    refetchOnWindowFocus: 'always',
    // Kept for the next opening, however long that takes.
    gcTime: Infinity,
  });
