import { isIP } from 'node:net';
import type { FastifyInstance } from 'fastify';
import { Refusal } from './answers';

/**
 * Whether a request names this machine. A website can let its own name point here, and its pages would
 * then count as ours; it can't do that with an address in figures.
 */
export function isOwnName(host = ''): boolean {
  const name = host.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');
  return name.toLowerCase() === 'localhost' || isIP(name) !== 0;
}

export function answerOnlyToOwnNames(server: FastifyInstance) {
  server.addHook('onRequest', async ({ headers }) => {
    if (!isOwnName(headers.host)) throw new Refusal(421, 'This is not the machine you asked for');
  });
}
