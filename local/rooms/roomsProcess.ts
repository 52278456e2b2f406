// The rooms of this machine, in a process of their own: a flood of packets in one of them holds up no chat.
import type { Socket } from 'node:net';
import { createForwardingServer } from './forwarding/forwardingServer';
import type { RoomsCommand } from './orders';

const LOOPBACK = '127.0.0.1';

const rooms = createForwardingServer([LOOPBACK], (news) => void process.send?.(news));
process.on('message', (order: RoomsCommand | 'close' | 'beat', line?: Socket) => {
  if (order === 'beat') process.send?.('alive');
  else if (order === 'close') void rooms.close().finally(() => process.exit());
  else rooms.take(order, line);
});
// A terminal stops all processes at once; this one ends with the services, however they end.
process.on('SIGINT', () => {});
process.on('SIGTERM', () => {});
process.on('disconnect', () => process.exit());
