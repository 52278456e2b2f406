import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { createInvites } from '@/local/accounts/invites';
import type { LocalContext } from '@/local/context';
import { release } from '@/local/release';
import type { Ok } from './coreApi';
import type { Gate } from './gate';

const bindForm = z.object({ code: z.string().max(64), isNewUser: z.boolean().default(false) });

export function registerTaskPaths(
  server: FastifyInstance,
  { store }: LocalContext,
  gate: Gate,
  ok: Ok,
) {
  const invites = createInvites(store);

  server.post('/api/task-center/invite/bind', (request) => {
    const { code, isNewUser } = bindForm.parse(request.body);
    return ok(invites.bind(gate.asking(request), code, isNewUser));
  });
  server.post('/user-api/points/v2/signin', (request) =>
    ok({ claimed: invites.claimSignIn(gate.asking(request)) }),
  );

  server.get<{ Querystring: { currentVersionCode?: string } }>(
    '/api/app-version/check',
    ({ query }) => {
      const hasUpdate = release.versionCode > Number(query.currentVersionCode ?? 0);
      return ok({ hasUpdate, forceUpdate: false, ...(hasUpdate && { version: release.version }) });
    },
  );
}
