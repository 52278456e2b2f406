import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import {
  count,
  flag,
  id,
  listOf,
  transformed,
  maybeNumber,
  maybeText,
  text,
} from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { readOptions, taskPath, taskCenterKey, TASKS_FAILED, TASKS_LIMIT_MS } from './taskCalls';
import { inventory } from './inventory';

const communityGuide = z.object({
  groupIds: transformed(listOf(id), (ids) => ids.filter(Boolean)),
  title: text,
  hint: text,
  joinUrl: text,
});
export type TaskCenterCommunityGuide = z.infer<typeof communityGuide>;
const maybeGuide = z.catch(z.optional(communityGuide), undefined);

export const newbie = z.object({
  /** "claimable", "claimed", "openable", "opened" or "forfeited"; another while tasks are open. */
  status: text,
  items: listOf(z.object({ itemCode: id, status: text, rewardPoints: count })),
  canClaim: flag,
  canOpen: flag,
  openableAt: maybeText,
  /** Ms; 0 where nothing ends. */
  newbieExpireTime: count,
  newbieExpired: z.catch(z.optional(z.boolean()), undefined),
  retainCommunityGuide: z.catch(z._default(z.boolean(), true), true),
  communityGuides: z.catch(z.object({ zh: maybeGuide, en: maybeGuide }), {}),
  communityGuide: maybeGuide,
  xGuide: z.catch(z.object({ bound: flag, profileUrl: text, officialHandle: text }), {
    bound: false,
    profileUrl: '',
    officialHandle: '',
  }),
});
export type TaskCenterNewbie = z.infer<typeof newbie>;

export const taskCenterNewbieQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'newbie'],
    queryFn: ({ signal }) => api.get(taskPath('newbie'), { ...readOptions(newbie), signal }),
  });

export const completeTaskCenterNewbieItem = (itemCode: string, evidence: object) =>
  api.post(
    taskPath(`newbie/items/${encodeURIComponent(itemCode)}/complete`),
    { evidence },
    { failed: TASKS_FAILED, limitMs: TASKS_LIMIT_MS },
  );

export const claimTaskCenterNewbieChest = () =>
  api.post(
    taskPath('newbie/claim'),
    {},
    { failed: 'taskCenter.newbie.claimFailed', limitMs: TASKS_LIMIT_MS },
  );

const chestOpening = transformed(
  z.object({
    pointsAwarded: count,
    rewards: z.catch(z.object({ points: maybeNumber, items: inventory.shape.items }), {
      points: null,
      items: [],
    }),
  }),
  ({ pointsAwarded, rewards }) => ({
    points: rewards.points ?? pointsAwarded,
    items: rewards.items,
  }),
);
export type ChestOpenResult = z.infer<typeof chestOpening>;
export const openTaskCenterNewbieChest = () =>
  api.post(taskPath('newbie/open'), {}, readOptions(chestOpening));
