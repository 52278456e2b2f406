import { z } from 'zod';
import { ok } from '@/local/api/answers';
import type { Service } from '@/local/service';
import { createInvites, inviteMigrations } from './invites';

const bindForm = z.object({ code: z.string().max(64) });

export const tasks: Service = {
  migrations: inviteMigrations,
  register({ api }, { store, gate }) {
    const invites = createInvites(store);

    api.post('/api/task-center/invite/bind', (request) => {
      const { code } = bindForm.parse(request.body);
      return ok(invites.bind(gate.asking(request), code));
    });
    api.post('/user-api/points/v2/signin', (request) =>
      ok({ claimed: invites.claimSignIn(gate.asking(request)) }),
    );
  },
};
