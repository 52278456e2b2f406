import type { Service } from '@/local/service';
import { registerControlDoor } from './controlDoor';

export const control: Service = {
  register({ api }, context) {
    if (context.settings.control) registerControlDoor(api, context);
  },
};
