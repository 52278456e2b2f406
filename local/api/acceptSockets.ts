/*
 * Hands the WebSocket upgrades of an HTTP server to the function registered for their path. The
 * first call for a server adds its one upgrade listener and a work queue; later calls just add to
 * the map which that listener reads.
 */
import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { keepSocket } from './idleSockets';
import { isOwnName } from './ownNames';
import { createWorkQueue } from './workQueue';

type Take = (request: IncomingMessage, socket: Duplex, head: Buffer) => unknown;

const takers = new WeakMap<Server, Map<string, Take>>();

/** Takes WebSocket connections at a path of this server; those at unknown paths are closed. */
export function acceptSockets(server: Server, path: string, take: Take): void {
  const known = takers.get(server);
  // A second listener would handle each upgrade twice, and destroy sockets whose path it does not
  // know. The same path again replaces its function.
  if (known) return void known.set(path, take);
  const paths = new Map([[path, take]]);
  takers.set(server, paths);
  const inOrder = createWorkQueue();
  server.on('upgrade', (request, socket, head) => {
    // An error event without a listener would be thrown and could end the process.
    socket.on('error', () => socket.destroy());
    keepSocket(socket);
    const taker = paths.get(request.url?.split('?')[0] ?? '');
    if (taker && isOwnName(request.headers.host)) inOrder(() => taker(request, socket, head));
    else socket.destroy();
  });
}
