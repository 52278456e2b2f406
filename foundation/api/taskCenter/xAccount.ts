import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { flag, id } from '@/foundation/schemas/schemas';
import { reading } from './taskCalls';

export const authorizeTaskCenterX = () =>
  api.post('/api/auth/x/authorize', {}, reading(z.object({ authorizeUrl: id })));
export const getTaskCenterXBinding = () =>
  api.get('/api/auth/x/binding', reading(z.object({ bound: flag })));
