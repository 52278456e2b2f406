import type { FastifyRequest } from 'fastify';

/** The installation that asks, as it names itself; "" for a caller that doesn't. */
export const deviceOf = ({ headers }: FastifyRequest): string =>
  String(headers['x-device-fingerprint'] ?? '').slice(0, 100);

/** Many accounts that come from one of these are most likely one person. */
export const sourceOf = (request: FastifyRequest): string => deviceOf(request) || request.ip;
