import type { Service } from '@/local/service';
import { seedWorld } from './seedWorld';

export const seed: Service = {
  register: (_hosts, context) => seedWorld(context),
};
