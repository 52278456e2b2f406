/*
 * Registers the control routes, only where the settings turn control on.
 */
import type { Service } from '@/local/service';
import { registerControlRoutes } from './controlRoutes';

export const control: Service = {
  register({ api }, context) {
    if (context.settings.control) registerControlRoutes(api, context);
  },
};
