import type { Duplex } from 'node:stream';
import type { FastifyInstance } from 'fastify';

/** Of all hosts together: a process has only so many places, and without one nobody comes in. */
const MOST_IDLE = 3000;

const idle = new Set<Duplex>();

/** Whoever asks something at last, or says who they are, is no longer idle. */
export const keepSocket = (socket: Duplex): void => void idle.delete(socket);

/** Where too many sockets hold a place and ask nothing, the one that has done so longest leaves. */
export function holdIdleSocket(socket: Duplex, most = MOST_IDLE): void {
  idle.delete(socket);
  idle.add(socket);
  if (idle.size <= most) return;
  const [eldest] = idle;
  if (eldest) idle.delete(eldest);
  eldest?.destroy();
}

/** A question counts once it is here as a whole: its last byte may never come. */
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
