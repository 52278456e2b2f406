import type { FastifyRequest } from 'fastify';
import { Refusal } from './answers';

/** By which proxies and tunnels tell whom they ask for. */
const FORWARDING = /^(forwarded|via|x-forwarded-.+|x-real-ip)$/;

/**
 * Whether somebody at this machine asks. A proxy that runs here asks from here for the whole world. Most say for whom;
 * many an nginx only speaks the oldest HTTP, or upgrades its lines. What shows in nothing, such as a bare tunnel, can't
 * be told from a script of this machine: README has whoever serves others close these doors.
 */
export function isFromHere({ ip, headers, raw }: FastifyRequest): boolean {
  const isForwarded =
    Object.keys(headers).some((name) => FORWARDING.test(name)) ||
    raw.httpVersion === '1.0' ||
    headers.connection?.toLowerCase() === 'upgrade';
  return /^(::1|::ffff:127\.|127\.)/.test(ip) && !isForwarded;
}

/** For paths by which anybody could act as others: `onRequest` of each. */
export async function onlyFromHere(request: FastifyRequest): Promise<void> {
  if (!isFromHere(request)) throw new Refusal(403, 'This opens only at this machine');
}
