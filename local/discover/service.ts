import { ok } from '@/local/api/answers';
import type { Service } from '@/local/service';

export const discover: Service = {
  register({ api }, { gate }) {
    api.get('/api/social/notifications/unread-count', (request) => {
      gate.asking(request);
      // Nobody can post on this machine yet, so nobody can be answered.
      return ok({ count: 0 });
    });
  },
};
