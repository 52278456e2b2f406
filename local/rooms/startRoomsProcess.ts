import { fork } from 'node:child_process';
import type { Socket } from 'node:net';
import { fileURLToPath } from 'node:url';
import type { RoomsReport, RoomsRunner } from './orders';

const HOUSE = fileURLToPath(new URL('../..', import.meta.url));
/** How long the process may take to finish recordings before it is killed. */
const PATIENCE_MS = 5000;

/** `onEnd` is called when the process is gone, whether it was told to go or not. */
export function startRoomsProcess(
  hear: (news: RoomsReport) => void,
  onEnd: () => void,
): RoomsRunner & { pid?: number } {
  const rooms = fork(fileURLToPath(new URL('./roomsProcess.ts', import.meta.url)), {
    cwd: HOUSE,
    execArgv: ['--import', 'tsx'],
  });
  /** Sockets that are being handed to the process: any left open would keep the services from stopping. */
  const lines = new Set<Socket>();
  const isGone = new Promise<void>((resolve) => {
    const end = () => {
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
  rooms.on('message', (news: RoomsReport) => hear(news));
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
