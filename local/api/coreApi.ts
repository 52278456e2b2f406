import multipart from '@fastify/multipart';
import type { FastifyInstance } from 'fastify';
import { ZodError } from 'zod';
import { inviteMigrations } from '@/local/accounts/invites';
import { createSessions, sessionMigrations } from '@/local/accounts/sessions';
import { createWallets, walletMigrations } from '@/local/accounts/wallets';
import type { LocalContext } from '@/local/context';
import { FileTooLargeError } from '@/local/files/fileStore';
import { ImError } from '@/local/im/imError';
import { LARGEST_PICTURE, registerAccountPaths } from './accountPaths';
import { registerDiscoverPaths } from './discoverPaths';
import { createGate } from './gate';
import { registerImPaths } from './imPaths';
import { Refusal } from './refusal';
import { registerSignInPaths } from './signInPaths';
import { registerTaskPaths } from './taskPaths';

export const apiMigrations = [...sessionMigrations, ...walletMigrations, ...inviteMigrations];

const ok = (data: unknown) => ({ code: 0, message: 'ok', data });

/** The core HTTP API: accounts, people, groups and uploads. */
export async function registerCoreApi(server: FastifyInstance, context: LocalContext) {
  const sessions = createSessions(context.store, context.accounts);
  const wallets = createWallets(context.store);
  const gate = createGate(context, sessions, wallets);

  await server.register(multipart, { limits: { fileSize: LARGEST_PICTURE, files: 1 } });
  // The app names JSON also where it sends no body, as when it declines a call.
  const parseJson = server.getDefaultJsonParser('error', 'error');
  server.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) =>
    body === '' ? done(null, undefined) : parseJson(request, String(body), done),
  );
  server.setErrorHandler((error, _request, reply) => {
    if (error instanceof Refusal) {
      const { status, message, details } = error;
      return reply.code(status).send({ code: status, message, ...details });
    }
    if (error instanceof ImError) {
      return reply.code(400).send({ code: error.code, message: error.message });
    }
    if (error instanceof ZodError) {
      return reply
        .code(400)
        .send({ code: 400, message: error.issues.map((issue) => issue.message) });
    }
    if (error instanceof FileTooLargeError) {
      return reply.code(413).send({ code: 413, message: error.message });
    }
    const status = (error as { statusCode?: number }).statusCode ?? 500;
    if (status >= 500) console.error('[api]', error);
    const message = status >= 500 ? 'The service failed' : String((error as Error).message);
    return reply.code(status).send({ code: status, message });
  });
  server.setNotFoundHandler((_request, reply) =>
    reply.code(404).send({ code: 404, message: 'There is nothing at this address' }),
  );

  registerSignInPaths(server, context, gate);
  registerAccountPaths(server, context, gate, ok);
  registerImPaths(server, context, gate, ok);
  registerTaskPaths(server, context, gate, ok);
  registerDiscoverPaths(server, gate, ok);
  return { sessions };
}
export type Ok = typeof ok;
