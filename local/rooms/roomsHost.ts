import { randomBytes } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { Refusal } from '@/local/api/answers';
import type { LocalSettings } from '@/local/settings';
import { loadOrCreateSecret } from '@/local/store/secretFile';
import { createLiveKitServer } from './liveKitServer';
import { createOwnRooms } from './ownRooms';
import type { Rooms } from './rooms';

export interface RoomsHost {
  rooms: Rooms;
  register(api: FastifyInstance): void | Promise<void>;
  /** Starts the rooms before the first guest comes; missing where the rooms are elsewhere. */
  open?(): void;
  /** Breaks somebody's line as a lost network does; missing where the rooms are elsewhere. */
  cutLine?(person: string): void;
}

/** The rooms of this machine, unless the settings name another server for them. */
export function createRoomsHost({ liveKit, apiOrigin, dataFolder }: LocalSettings): RoomsHost {
  if (liveKit) {
    const server = createLiveKitServer(liveKit.url, liveKit.key);
    return {
      rooms: server.service,
      // The signature covers the exact text of a report, so the body isn't parsed before.
      register: (api) =>
        void api.register(async (scope) => {
          const asText = { parseAs: 'string' } as const;
          scope.addContentTypeParser('application/webhook+json', asText, (_request, body, done) =>
            done(null, body),
          );
          scope.post('/rooms/reports', async ({ body, headers }) => {
            await server.hear(String(body), headers.authorization ?? '').catch(() => {
              throw new Refusal(401, 'This report is not from the rooms’ server');
            });
            return {};
          });
        }),
    };
  }
  const secret = loadOrCreateSecret(dataFolder, 'rooms-secret', () =>
    randomBytes(32).toString('hex'),
  );
  const server = createOwnRooms({ id: 'vorna', secret }, apiOrigin.replace(/^http/, 'ws'));
  return {
    rooms: server.service,
    open: server.open,
    cutLine: server.cutLine,
    register(api) {
      server.attach(api.server);
      // After a refused line a client asks for the reason.
      api.get<{ Querystring: { access_token?: string } }>('/rtc/validate', async ({ query }) => {
        await server.check(query.access_token ?? null).catch(() => {
          throw new Refusal(401, 'invalid token');
        });
        return 'success';
      });
      // Open lines would keep the services from closing.
      api.addHook('preClose', server.close);
    },
  };
}
