import type { Duplex } from 'node:stream';
import type { FastifyInstance } from 'fastify';

/** Idle connections of all three servers together: a process can open only so many, and then nobody comes in. */
const MOST_IDLE = 3000;

const idle = new Set<Duplex>();

/** Takes a connection off the idle ones, since it has sent a request or signed in. */
export const keepSocket = (socket: Duplex): void => void idle.delete(socket);

/** Counts a connection as idle; beyond `most`, the one that has been idle longest is closed. */
export function holdIdleSocket(socket: Duplex, most = MOST_IDLE): void {
  idle.delete(socket);
  idle.add(socket);
  if (idle.size <= most) return;
  const [eldest] = idle;
  if (eldest) idle.delete(eldest);
  eldest?.destroy();
}

/** Closes idle connections of a server. Only a complete request keeps one: its last byte may never come. */
export function limitIdleSockets(server: FastifyInstance, most?: number): void {
  server.server.on('connection', (socket) => {
    holdIdleSocket(socket, most);
    socket.once('close', () => keepSocket(socket));
  });
  server.addHook('preHandler', async ({ raw }) => keepSocket(raw.socket));
  server.addHook('onResponse', async ({ raw: { socket } }) => {
    if (!socket.destroyed) holdIdleSocket(socket, most);
  });
}
