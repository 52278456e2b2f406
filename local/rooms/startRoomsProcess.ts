import { fork } from 'node:child_process';
import type { Socket } from 'node:net';
import { fileURLToPath } from 'node:url';
import type { News, RoomsRunner } from './orders';

const HOUSE = fileURLToPath(new URL('../..', import.meta.url));
/** What is not written by then is written no more. */
const PATIENCE_MS = 5000;

/** `onEnd` is called when the process is gone, whether it was told to go or not. */
export function startRoomsProcess(
  hear: (news: News) => void,
  onEnd: () => void,
): RoomsRunner & { pid?: number } {
  const rooms = fork(fileURLToPath(new URL('./roomsProcess.ts', import.meta.url)), {
    cwd: HOUSE,
    execArgv: ['--import', 'tsx'],
  });
  /** On their way there. Whatever is still here in the end would keep the services from stopping. */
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
  rooms.on('message', (news: News) => hear(news));
  return {
    pid: rooms.pid,
    take(order, line) {
      // Else its server would wait for this process before it closes, and for ever once that is gone.
      if (line) lines.add(Object.assign(line, { server: undefined }));
      // The process may have ended by now; whoever waits for it hears of that.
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
