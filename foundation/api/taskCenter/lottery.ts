import * as z from 'zod/mini';
import { id, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { idempotencyHeaders } from '@/foundation/api/idempotentCall';
import { amount, page, readOptions, taskPath } from './taskCalls';

const lotteryChance = z.object({
  id,
  status: text,
  usedAt: maybeText,
  createdAt: text,
});
export type TaskCenterLotteryChance = z.infer<typeof lotteryChance>;
export const lotteryChancesQuery = () => page('lottery/chances', lotteryChance, 20);

const draw = z.object({ amount, asset: text });
export type TaskCenterLotteryDraw = z.infer<typeof draw>;
export const postTaskCenterLotteryDraw = (key: string) =>
  api.post(
    taskPath('lottery/draw'),
    {},
    { ...readOptions(draw), headers: idempotencyHeaders(key) },
  );
