import type { FastifyInstance } from 'fastify';
import type { Ok } from './coreApi';
import type { Gate } from './gate';

export function registerDiscoverPaths(server: FastifyInstance, gate: Gate, ok: Ok) {
  server.get('/api/social/notifications/unread-count', (request) => {
    gate.asking(request);
    // Nobody can post on this machine yet, so nobody can be answered.
    return ok({ count: 0 });
  });
}
