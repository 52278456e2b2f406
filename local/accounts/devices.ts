import type { FastifyRequest } from 'fastify';

/** The fingerprint of the calling device, as its headers give it; "" without one. */
export const deviceOf = ({ headers }: FastifyRequest): string =>
  String(headers['x-device-fingerprint'] ?? '').slice(0, 100);

/** The caller's device, else its address: many accounts from the same one are most likely one person. */
export const sourceOf = (request: FastifyRequest): string => deviceOf(request) || request.ip;
