/*
 * Reads how many of each item the user holds, as a query under the shared task center key.
 */
import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { count, listOf, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { readOptions, taskPath, taskCenterKey } from './taskCalls';

/**
 * Exported as a schema too, so that other answers can reuse the shape of `items`.
 */
export const inventory = z.object({ items: listOf(z.object({ itemCode: text, quantity: count })) });
export type TaskCenterInventory = z.infer<typeof inventory>;

export const taskCenterInventoryQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'inventory'],
    queryFn: ({ signal }) => api.get(taskPath('inventory'), { ...readOptions(inventory), signal }),
  });
