import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { isOwnName } from './ownNames';

type Take = (request: IncomingMessage, socket: Duplex, head: Buffer) => unknown;

/** Opening a line takes a while: a crowd that comes at once must not hold up those who are here. */
const SLICE_MS = 2;

function createQueue() {
  const waiting: (() => void)[] = [];
  const go = () => {
    const ends = performance.now() + SLICE_MS;
    do {
      waiting[0]?.();
      waiting.shift();
    } while (waiting.length > 0 && performance.now() < ends);
    if (waiting.length > 0) setImmediate(go);
  };
  return (open: () => void) => {
    if (waiting.push(open) === 1) setImmediate(go);
  };
}

const takers = new WeakMap<Server, Map<string, Take>>();

/** Answers lines that are opened at a path of this server; nobody keeps those of other paths open. */
export function takeLines(server: Server, path: string, take: Take): void {
  const known = takers.get(server);
  if (known) return void known.set(path, take);
  const paths = new Map([[path, take]]);
  takers.set(server, paths);
  const queue = createQueue();
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    const taker = paths.get(request.url?.split('?')[0] ?? '');
    if (taker && isOwnName(request.headers.host)) queue(() => taker(request, socket, head));
    else socket.destroy();
  });
}
