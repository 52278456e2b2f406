import { EventEmitter, once } from 'node:events';
import { connect, type AddressInfo } from 'node:net';
import { fastify } from 'fastify';
import { expect, it } from 'vitest';
import { limitIdleSockets } from './idleSockets';

it.each([
  ['say nothing', ''],
  [
    'never finish what they say',
    'POST / HTTP/1.1\r\nHost: a\r\nContent-Type: application/json\r\nContent-Length: 9\r\n\r\n{',
  ],
  ['ask once and stay', 'GET / HTTP/1.1\r\nHost: a\r\n\r\n'],
])('sockets that %s make room, while somebody waits for their answer', async (_what, said) => {
  const server = fastify({ forceCloseConnections: true });
  limitIdleSockets(server, 20);
  const asked = new EventEmitter();
  server.get('/slow', async () => {
    asked.emit('begun');
    await once(asked, 'end');
    return 'here';
  });
  server.get('/', () => 'hi');
  server.post('/', () => 'hi');
  await server.listen();
  const { port } = server.server.address() as AddressInfo;
  const slow = fetch(`http://localhost:${port}/slow`).then((response) => response.text());
  await once(asked, 'begun');
  const sockets = Array.from({ length: 100 }, () => {
    const socket = connect(port, 'localhost').on('error', () => undefined);
    socket.resume().write(said);
    return socket;
  });
  const left = () => sockets.filter(({ destroyed }) => !destroyed).length;
  await expect.poll(left).toBeLessThanOrEqual(20);
  asked.emit('end');
  await expect(slow).resolves.toBe('here');
  await server.close();
});
