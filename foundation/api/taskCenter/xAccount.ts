import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { flag, id } from '@/foundation/schemas/schemas';
import { readOptions } from './taskCalls';

export const authorizeTaskCenterX = () =>
  api.post('/api/auth/x/authorize', {}, readOptions(z.object({ authorizeUrl: id })));
export const getTaskCenterXBinding = () =>
  api.get('/api/auth/x/binding', readOptions(z.object({ bound: flag })));
