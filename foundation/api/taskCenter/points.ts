import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { flag, id, listOf, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import type { AppLocale } from '@/foundation/i18n/language';
import { idempotencyHeaders } from '@/foundation/api/idempotentCall';
import { amount, page, readOptions, taskPath, taskCenterKey } from './taskCalls';

export const balance = z.object({
  asset: text,
  available: amount,
  locked: amount,
  payoutBlocked: flag,
});
export type TaskCenterRewardBalance = z.infer<typeof balance>;

export const taskCenterPointsQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'points'],
    queryFn: async ({ signal }) =>
      (await api.get(taskPath('points'), { ...readOptions(z.object({ balance: amount })), signal }))
        .balance,
  });

export const taskCenterRewardsQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'rewards'],
    queryFn: async ({ signal }) =>
      (
        await api.get(taskPath('rewards'), {
          ...readOptions(z.object({ balances: listOf(balance) })),
          signal,
        })
      ).balances,
  });

const ledgerEntry = z.object({
  id,
  delta: amount,
  title: text,
  bizType: text,
  createdAt: text,
  /** Only tokens name one. */
  asset: text,
});
export type TaskCenterLedgerEntry = z.infer<typeof ledgerEntry>;

const exchangeOrder = z.object({
  id,
  pointsSpent: amount,
  tokenAmount: amount,
  asset: text,
  createdAt: text,
});
export type TaskCenterExchangeOrder = z.infer<typeof exchangeOrder>;

export const pointsLedgerQuery = (locale: AppLocale) =>
  page('points/ledger', ledgerEntry, 50, locale);
export const rewardsLedgerQuery = (locale: AppLocale, limit = 50) =>
  page('rewards/ledger', ledgerEntry, limit, locale);
export const exchangeOrdersQuery = () => page('exchange/orders', exchangeOrder, 50);

export const postTaskCenterExchange = (points: number, key: string) =>
  api.post(
    taskPath('exchange'),
    { points },
    {
      ...readOptions(z.object({ tokenAmount: amount, asset: text })),
      headers: idempotencyHeaders(key),
    },
  );
