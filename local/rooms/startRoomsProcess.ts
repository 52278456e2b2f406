import { fork } from 'node:child_process';
import type { Socket } from 'node:net';
import { fileURLToPath } from 'node:url';
import type { RoomsReport, RoomsRunner } from './orders';

const HOUSE = fileURLToPath(new URL('../..', import.meta.url));
/** How long the process may take to finish recordings before it is killed. */
const PATIENCE_MS = 5000;
/** How often the process is asked whether it still works. */
const BEAT_MS = 5000;
/**
 * Questions in a row without an answer after which it is killed: a process that hangs would never end by itself. Counted,
 * not timed: while a laptop sleeps, nobody asks.
 */
const MOST_UNANSWERED = 12;

/** `onEnd` is called when the process is gone, whether it was told to go or not. */
export function startRoomsProcess(
  hear: (news: RoomsReport) => void,
  onEnd: () => void,
  beatMs = BEAT_MS,
): RoomsRunner & { pid?: number } {
  const rooms = fork(fileURLToPath(new URL('./roomsProcess.ts', import.meta.url)), {
    cwd: HOUSE,
    execArgv: ['--import', 'tsx'],
  });
  /** Sockets that are being handed to the process: any left open would keep the services from stopping. */
  const lines = new Set<Socket>();
  let unanswered = 0;
  const heartbeat = setInterval(() => {
    unanswered += 1;
    if (unanswered <= MOST_UNANSWERED) return void rooms.send('beat', () => undefined);
    console.error('[rooms] the process of the rooms hangs, and is ended');
    rooms.kill('SIGKILL');
  }, beatMs);
  heartbeat.unref();
  const isGone = new Promise<void>((resolve) => {
    const end = () => {
      clearInterval(heartbeat);
      for (const line of lines) line.destroy();
      onEnd();
      resolve();
    };
    rooms.once('exit', end);
    rooms.once('error', (error) => {
      console.error('[rooms] process', error);
      if (rooms.pid === undefined) end();
    });
  });
  rooms.on('message', (news: RoomsReport | 'alive') => {
    unanswered = 0;
    if (news !== 'alive') hear(news);
  });
  return {
    pid: rooms.pid,
    take(order, line) {
      // Detached from its server, which would else wait for this process before it closes, even once it is gone.
      if (line) lines.add(Object.assign(line, { server: undefined }));
      // Closes our side of the socket; if the process has ended by now, the client notices it by that.
      rooms.send(order, line, () => {
        if (line && lines.delete(line)) line.destroy();
      });
    },
    async close() {
      rooms.send('close', () => undefined);
      const timer = setTimeout(() => rooms.kill('SIGKILL'), PATIENCE_MS);
      await isGone;
      clearTimeout(timer);
    },
  };
}
