import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { setTimeout as delay } from 'node:timers/promises';

const PIECE = 4096;

/** A way to the service that lets only so much through, like a phone with one bar. */
export async function createSlowLine(port: number, bytesPerSecond: number) {
  const sockets = new Set<Socket>();
  const carry = async (from: Socket, to: Socket) => {
    for await (const chunk of from as AsyncIterable<Buffer>) {
      for (let at = 0; at < chunk.length; at += PIECE) {
        const piece = chunk.subarray(at, at + PIECE);
        await delay((1000 * piece.length) / bytesPerSecond);
        if (to.destroyed) return;
        to.write(piece);
      }
    }
  };
  const server = createServer((phone) => {
    const service = connect(port, '127.0.0.1');
    for (const [from, to] of [
      [phone, service],
      [service, phone],
    ] as const) {
      sockets.add(from);
      carry(from, to)
        .catch(() => undefined)
        .finally(() => to.destroy());
    }
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    address: `ws://127.0.0.1:${(server.address() as AddressInfo).port}/im`,
    close() {
      for (const socket of sockets) socket.destroy();
      server.close();
    },
  };
}
